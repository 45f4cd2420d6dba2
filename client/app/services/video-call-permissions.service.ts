import { Injectable } from '@angular/core';
import { cordovaReady } from '@app/data/cordova';
import type { PhonePermissions } from './page-globals';

/** No microphone is `missing`; camera or microphone are `busy` while another program has them. */
export type CallPermission = 'granted' | 'prompt' | 'denied' | 'missing' | 'busy';

/** What browsers call a device that isn't there, and one that they can't open. */
const failures: Partial<Record<string, CallPermission>> = {
  NotFoundError: 'missing',
  NotReadableError: 'busy',
  AbortError: 'busy',
};

/** So long may a device take to say whether the call may use it, in milliseconds. */
const PERMISSION_TIMEOUT_MS = 3000;

interface PhoneAnswer {
  hasPermission: boolean;
}

/** What a call needs on the phone. */
const neededOnPhone = (phone: PhonePermissions) => [
  phone.CAMERA,
  phone.RECORD_AUDIO,
  phone.MODIFY_AUDIO_SETTINGS,
];

/** The plug-in tells of one permission at a time. */
async function areHeldOnPhone(phone: PhonePermissions): Promise<boolean> {
  const answers = neededOnPhone(phone).map(
    (permission) =>
      new Promise<PhoneAnswer>((resolve, reject) => phone.checkPermission(permission, resolve, reject)),
  );
  return (await Promise.all(answers)).every(({ hasPermission }) => hasPermission);
}

async function requestOnPhone(): Promise<CallPermission> {
  const phone = (await cordovaReady()).plugins!.permissions;
  const { hasPermission } = await new Promise<PhoneAnswer>((resolve, reject) =>
    phone.requestPermissions(neededOnPhone(phone), resolve, reject),
  );
  if (!hasPermission) console.warn('Camera or Microphone permission is not turned on');
  return hasPermission ? 'granted' : 'prompt';
}

const inPatience = <Answer>(answer: Answer): Promise<Answer> =>
  new Promise((resolve) => setTimeout(resolve, PERMISSION_TIMEOUT_MS, answer));

/** May a video call use the camera and the microphone? */
@Injectable({ providedIn: 'root' })
export class VideoCallPermissionsService {
  /** Since the page was opened, and be it to the microphone alone: nobody is asked twice. */
  private hasAgreed = false;

  /** A device that doesn't say is asked. */
  async checkPermissions(): Promise<CallPermission> {
    if (this.hasAgreed) return 'granted';
    return Promise.race([this.heldPermissions(), inPatience<CallPermission>('prompt')]);
  }

  private async heldPermissions(): Promise<CallPermission> {
    try {
      if (window.cordova) {
        const { plugins } = await cordovaReady();
        const areHeld = await areHeldOnPhone(plugins!.permissions);
        return areHeld ? 'granted' : 'prompt';
      }
      // It asks at the start of each call, and doesn't tell before.
      if (this.isSafari()) return 'granted';
      const names = ['camera', 'microphone'] as const;
      const answers = await Promise.all(names.map((name) => navigator.permissions.query({ name })));
      const states = answers.map(({ state }) => state);
      const state = (['denied', 'prompt'] as const).find((refusal) => states.includes(refusal));
      if (!state) return 'granted';
      // There is nothing to allow.
      const devices = await navigator.mediaDevices.enumerateDevices();
      return devices.some(({ kind }) => kind === 'audioinput') ? state : 'missing';
    } catch (error) {
      console.error('Error checking permissions:', error);
      return 'prompt';
    }
  }

  /** Asks the user. */
  async requestPermissions(withCamera = true): Promise<CallPermission> {
    const state = await (window.cordova ? this.askOnPhone(withCamera) : this.tryDevices(withCamera));
    this.hasAgreed = state === 'granted';
    return state;
  }

  /** By the plug-in, or as browsers do where it is missing, fails or keeps silent. */
  private async askOnPhone(withCamera: boolean): Promise<CallPermission> {
    const phone = requestOnPhone().catch(() => undefined);
    const answer = await Promise.race([phone, inPatience(undefined)]);
    if (answer) return answer;
    const state = await this.tryDevices(withCamera);
    // The user may still be reading what the plug-in asks.
    return state === 'granted' ? state : ((await phone) ?? state);
  }

  /** Who has a microphone alone can take part. */
  private async tryDevices(withCamera: boolean): Promise<CallPermission> {
    try {
      if (this.isSafari()) return 'granted';
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: withCamera });
      // The call opens a stream of its own; this one would keep the camera on.
      stream.getTracks().forEach((track) => track.stop());
      return 'granted';
    } catch (error) {
      const failure = failures[(error as Error).name];
      if (failure === 'missing' && withCamera) return this.tryDevices(false);
      if (failure) return failure;
      // The system may refuse what the browser allows.
      const state = await this.checkPermissions();
      return state === 'granted' ? 'denied' : state;
    }
  }

  isSafari(): boolean {
    return navigator.vendor.includes('Apple') && !/CriOS|FxiOS/.test(navigator.userAgent);
  }
}
