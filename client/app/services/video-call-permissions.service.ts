import { Injectable } from '@angular/core';
import { cordovaReady } from '@app/data/cordova';
import type { PhonePermissions } from './page-globals';

/** `missing`: there is no microphone. `busy`: the camera or the microphone can't be started. */
export type CallPermission = 'granted' | 'prompt' | 'denied' | 'missing' | 'busy';

const failures: Partial<Record<string, CallPermission>> = {
  NotFoundError: 'missing',
  NotReadableError: 'busy',
  AbortError: 'busy',
};

export interface CallDevices {
  audio: boolean;
  video: boolean;
}
const allDevices: CallDevices = { audio: true, video: true };

const PERMISSION_TIMEOUT_MS = 3000;

interface PhoneAnswer {
  hasPermission: boolean;
}

const neededOnPhone = (phone: PhonePermissions, { audio, video } = allDevices) => [
  ...(video ? [phone.CAMERA] : []),
  ...(audio ? [phone.RECORD_AUDIO, phone.MODIFY_AUDIO_SETTINGS] : []),
];

/** Checks each permission separately, because the phone plug-in can't check several at once. */
async function areHeldOnPhone(phone: PhonePermissions): Promise<boolean> {
  const answers = neededOnPhone(phone).map(
    (permission) =>
      new Promise<PhoneAnswer>((resolve, reject) => phone.checkPermission(permission, resolve, reject)),
  );
  return (await Promise.all(answers)).every(({ hasPermission }) => hasPermission);
}

async function requestOnPhone(devices: CallDevices): Promise<CallPermission> {
  const phone = (await cordovaReady()).plugins!.permissions;
  const { hasPermission } = await new Promise<PhoneAnswer>((resolve, reject) =>
    phone.requestPermissions(neededOnPhone(phone, devices), resolve, reject),
  );
  if (!hasPermission) console.warn('Camera or Microphone permission is not turned on');
  return hasPermission ? 'granted' : 'prompt';
}

const afterTimeout = <Answer>(answer: Answer): Promise<Answer> =>
  new Promise((resolve) => setTimeout(resolve, PERMISSION_TIMEOUT_MS, answer));

@Injectable({ providedIn: 'root' })
export class VideoCallPermissionsService {
  private hasAgreed = false;

  /** Resolves with `prompt` if the device doesn't respond. */
  async checkPermissions(): Promise<CallPermission> {
    if (this.hasAgreed) return 'granted';
    return Promise.race([this.currentPermissions(), afterTimeout<CallPermission>('prompt')]);
  }

  private async currentPermissions(): Promise<CallPermission> {
    try {
      if (window.cordova) {
        const { plugins } = await cordovaReady();
        const areHeld = await areHeldOnPhone(plugins!.permissions);
        return areHeld ? 'granted' : 'prompt';
      }
      // Safari asks for permission at the start of each video call, and can't be queried before.
      if (this.isSafari()) return 'granted';
      const names = ['camera', 'microphone'] as const;
      const answers = await Promise.all(names.map((name) => navigator.permissions.query({ name })));
      const states = answers.map(({ state }) => state);
      const state = (['denied', 'prompt'] as const).find((refusal) => states.includes(refusal));
      if (!state) return 'granted';
      // If there is no microphone, asking for permission doesn't help.
      const devices = await navigator.mediaDevices.enumerateDevices();
      return devices.some(({ kind }) => kind === 'audioinput') ? state : 'missing';
    } catch (error) {
      console.error('Error checking permissions:', error);
      return 'prompt';
    }
  }

  async requestPermissions(wanted: Partial<CallDevices> = {}): Promise<CallPermission> {
    const devices = { ...allDevices, ...wanted };
    const state = await (window.cordova ? this.askOnPhone(devices) : this.tryDevices(devices));
    // The browser's question about the camera may be answered after the user has joined with the microphone alone.
    this.hasAgreed ||= state === 'granted';
    return this.hasAgreed ? 'granted' : state;
  }

  private async askOnPhone(devices: CallDevices): Promise<CallPermission> {
    const phone = requestOnPhone(devices).catch(() => undefined);
    const answer = await Promise.race([phone, afterTimeout(undefined)]);
    if (answer) return answer;
    const state = await this.tryDevices(devices);
    // The plug-in's dialog may still be open: wait for its result.
    return state === 'granted' ? state : ((await phone) ?? state);
  }

  /** If there is no camera, the microphone is enough. */
  private async tryDevices(devices: CallDevices): Promise<CallPermission> {
    try {
      if (this.isSafari()) return 'granted';
      const stream = await navigator.mediaDevices.getUserMedia(devices);
      // Turn the camera off again: the video call opens its own stream.
      stream.getTracks().forEach((track) => track.stop());
      return 'granted';
    } catch (error) {
      const failure = failures[(error as Error).name];
      if (failure === 'missing' && devices.audio && devices.video)
        return this.tryDevices({ audio: true, video: false });
      if (failure) return failure;
      // Don't call `checkPermissions`: it would only report the missing microphone again.
      if (!devices.audio) return 'denied';
      // The operating system may refuse access that the browser allows.
      const state = await this.checkPermissions();
      return state === 'granted' ? 'denied' : state;
    }
  }

  isSafari(): boolean {
    return navigator.vendor.includes('Apple') && !/CriOS|FxiOS/.test(navigator.userAgent);
  }
}
