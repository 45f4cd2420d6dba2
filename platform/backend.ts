import type { CredentialStore } from './accounts/credentials';
import type { SocialLogins } from './accounts/social-logins';
import type { Tables } from './data/data';
import type { FileStorage } from './http/file-storage';
import type { Outbox } from './notifications/outbox';
import type { CardProcessor } from './payments/card-processor';

/**
 * The platform's records and services. Whatever happens on the platform is a function of these, whether a
 * method, a page or a scheduled event brings it about; a `RequestContext` is a backend with its caller.
 */
export interface Backend extends Tables {
  /** The address of the client, for links in messages; ends in "/". */
  rootUrl: string;
  credentials: CredentialStore;
  socialLogins: SocialLogins;
  outbox: Outbox;
  files: FileStorage;
  cardProcessor: CardProcessor;
  now(): Date;
}
