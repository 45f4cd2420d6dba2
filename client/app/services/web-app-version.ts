export { version as WebAppVersion } from '../../../package.json';
