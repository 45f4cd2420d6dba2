import { Location } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { LoadFailure } from '@app/kit/load-failure';
import { confirmation } from '@app/kit/modal/confirmation';
import type { CallFrame } from '@app/services/page-globals';
import { RouterExtService } from '@app/services/router-ext.service';
import { CallPermission, VideoCallPermissionsService } from '@app/services/video-call-permissions.service';
import { DAILY_CO_API_URL } from '@model/deployment';
import { callClientLoaded, loadCallClient } from './call-client';
import { VideoMeetingPermissionsComponent } from './video-meeting-permissions';

const stayHere = (event: Event) => event.preventDefault();

/** If "back" leaves the page at all, it does so within this time. */
const BACK_TIMEOUT_MS = 500;

@Component({
  selector: 'video-meeting-call',
  template: `
    <h1 class="visually-hidden">{{ 'Consultație video' | i18n }}</h1>
    @if (showTopLeftLeaveButton()) {
      <div class="bar" [class.centred]="breakpoints.isDailyCoTablet()">
        <button type="button" class="plain-button" [style.margin-left]="leaveMargin()" (click)="leaveRoom()">
          <i class="arrow left icon" aria-hidden="true"></i>
          <u lang="en">Leave</u>
        </button>
      </div>
    }
    @if (permissionsState() !== 'granted') {
      <video-meeting-permissions [permissionsState]="permissionsState()" (tried)="enter($event)" />
    }
    @if (hasFailed()) {
      <load-failure (retry)="start()" />
    }
    <div #container class="call" [hidden]="permissionsState() !== 'granted' || hasFailed()"></div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: calc(100dvh - var(--menu-height));
      margin-top: -1rem;
    }
    .bar {
      display: flex;
      flex: none;
      background: var(--ink);
    }
    .bar.centred {
      justify-content: center;
    }
    .plain-button {
      min-height: var(--touch);
      color: var(--surface);
    }
    .call {
      flex: 1;
      min-height: 0;
      overflow: hidden;
    }
    .call[hidden] {
      display: none;
    }
    video-meeting-permissions {
      width: min(100% - 2rem, var(--reading-width));
      margin: 1rem auto;
    }
  `,
  imports: [LoadFailure, TranslatePipe, VideoMeetingPermissionsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class VideoMeetingCallComponent {
  private readonly confirm = confirmation();
  private readonly destroyRef = inject(DestroyRef);
  private readonly permissions = inject(VideoCallPermissionsService);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly routerExt = inject(RouterExtService);
  private readonly translate = inject(TranslateService);
  protected readonly breakpoints = inject(BreakpointService);

  readonly roomName = input.required<string>();
  readonly question = input<string>();

  private readonly container = viewChild.required<ElementRef<HTMLElement>>('container');
  protected readonly permissionsState = signal<CallPermission>('granted');
  /** False during the call, where the video provider shows its own leave button. */
  protected readonly showTopLeftLeaveButton = signal(true);
  protected readonly leaveMargin = computed(() => {
    if (this.breakpoints.isDailyCoTablet()) return '0';
    return this.breakpoints.isDailyCoBetweenMobileAndTablet() ? '2em' : '1.5em';
  });

  protected readonly hasFailed = signal(false);
  private call: CallFrame | undefined;
  private hasLeft = false;

  constructor() {
    this.destroyRef.onDestroy(() => this.cleanUpCall());
    // The router reuses this page if the user opens another call.
    effect(() => {
      this.roomName();
      untracked(() => {
        this.hasLeft = false;
        void this.start();
      });
    });
    void callClientLoaded.then(() => {
      if (this.hasFailed()) void this.start();
    });
  }

  async canDeactivate(): Promise<boolean> {
    if (this.hasLeft || this.hasFailed()) return true;
    // Let the browser ask for confirmation too, because a second "back" could leave the application.
    addEventListener('beforeunload', stayHere);
    const isLeaving = await this.confirm({
      title: this.translate.instant('Ești sigur că vrei să părăsești consultația video?'),
      yes: this.translate.instant('Părăsește consultația'),
    });
    removeEventListener('beforeunload', stayHere);
    if (isLeaving) this.cleanUpCall();
    return isLeaving;
  }

  protected leaveRoom(): void {
    this.cleanUpCall();
    const address = ['/conversations', this.question()].filter(Boolean).join('/');
    // "Back" mustn't reopen the call. In the phone app, a page load frees the camera and microphone.
    if (window.cordova) return location.replace(address);
    const openConversation = () => void this.router.navigateByUrl(address, { replaceUrl: true });
    const isPrevious = this.routerExt.getPreviousUrl()?.split('?')[0] === address;
    // While "Ești sigur …" is open after a "back", the browser has already gone back.
    if (!isPrevious || this.router.currentNavigation()) return openConversation();
    this.location.back();
    // "Back" may only have undone a navigation inside the call's frame.
    setTimeout(() => {
      if (!this.destroyRef.destroyed && !this.router.currentNavigation()) openConversation();
    }, BACK_TIMEOUT_MS);
  }

  protected async start(): Promise<void> {
    this.hasFailed.set(false);
    const isLoaded = await loadCallClient().catch(console.warn);
    if (!isLoaded) return this.hasFailed.set(true);
    if (this.hasLeft) return;
    const state = await this.permissions.checkPermissions();
    this.permissionsState.set(state);
    this.enter(state === 'granted' ? state : await this.permissions.requestPermissions());
  }

  protected enter(state: CallPermission): void {
    if (this.call) return;
    this.permissionsState.set(state);
    if (state !== 'granted' || this.hasLeft) return;
    try {
      this.call = window.Daily!.createFrame(this.container().nativeElement, { showLeaveButton: true });
    } catch (error) {
      console.warn(error);
      return this.hasFailed.set(true);
    }
    this.call.iframe().title = this.translate.instant('Consultație video');
    this.call.on('left-meeting', () => !this.hasLeft && this.leaveRoom());
    this.call.on('joined-meeting', () => this.showTopLeftLeaveButton.set(false));
    this.call.on('error', () => this.onError());
    this.call.join({ url: DAILY_CO_API_URL + encodeURIComponent(this.roomName()) }).catch(console.warn);
  }

  private onError(): void {
    this.showTopLeftLeaveButton.set(true);
    // If the frame's page explains the error, the library keeps the page. Otherwise it has emptied the frame.
    if (this.call?.iframe().getAttribute('src')) return;
    this.removeCall();
    this.hasFailed.set(true);
  }

  private cleanUpCall(): void {
    this.hasLeft = true;
    removeEventListener('beforeunload', stayHere);
    // If the next page can't be opened, the user can try again.
    this.showTopLeftLeaveButton.set(true);
    this.removeCall();
  }

  private removeCall(): void {
    // Remove the frame first: otherwise `destroy` waits for a response from the frame, and blocks new calls until then.
    this.container().nativeElement.replaceChildren();
    void this.call?.destroy();
    this.call = undefined;
  }
}
