/*
 * Runs `startClient` once, as soon as this module is loaded.
 */
import { startClient } from '@app/frame/start';

startClient();
