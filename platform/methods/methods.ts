import type { Methods, Publications } from '../../model/contract/contract';
import type { Handlers, PublicationHandlers } from '../ddp/handlers';
import { accountMethods } from './accounts';
import { coreMethods, corePublications } from './core';
import { directoryMethods, directoryPublications } from './directory';
import { doctorProfileMethods, doctorProfilePublications } from './doctor-profile';
import { doctorSignupMethods } from './doctor-signup';
import { notificationMethods, notificationPublications } from './notifications';
import { passwordMethods } from './passwords';
import { profileMethods } from './profile';
import { signUpMethods } from './sign-up';

export const methods: Handlers<Methods> = {
  ...accountMethods,
  ...coreMethods,
  ...directoryMethods,
  ...doctorProfileMethods,
  ...doctorSignupMethods,
  ...notificationMethods,
  ...passwordMethods,
  ...profileMethods,
  ...signUpMethods,
};

export const publications: PublicationHandlers<Publications> = {
  ...corePublications,
  ...directoryPublications,
  ...doctorProfilePublications,
  ...notificationPublications,
};
