/*
 * Hands the tables and services over as one object, from which a function such as `visitHasEnded`
 * takes just the parts that it needs. `Tables` leaves out `onChange`.
 */
import type { CredentialStore } from './accounts/credentials';
import type { SocialLogins } from './accounts/social-logins';
import type { Tables } from './data/data';
import type { FileStorage } from './http/file-storage';
import type { Outbox } from './notifications/outbox';
import type { CardProcessor } from './payments/card-processor';

export interface Backend extends Tables {
  /** URL of the client. Ends in "/". */
  rootUrl: string;
  credentials: CredentialStore;
  socialLogins: SocialLogins;
  outbox: Outbox;
  files: FileStorage;
  cardProcessor: CardProcessor;
  now(): Date;
}
