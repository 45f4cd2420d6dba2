/** The client's version. */
export { version as WebAppVersion } from '../../../package.json';
