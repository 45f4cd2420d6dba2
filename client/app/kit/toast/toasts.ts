/*
 * Holds the list of visible toasts for the whole app and removes each when its time is over. The
 * public methods for each kind lead to `show`, which stores the toast for after a reload, extends
 * an equal one or adds a new one. `release` starts the time limit and `hold` stops it, with the
 * timers kept per toast object.
 */
import { Injectable, signal } from '@angular/core';
import { safeSessionStorage } from '@app/data/browser-storage';

export interface ToastOptions {
  /** In milliseconds. Default: long enough to read the text. 0: no time limit. */
  timeOut?: number;
  /** Shows the toast after the next reload, not now. */
  afterReload?: boolean;
}

/** Screen readers announce a new toast within this time. */
const ANNOUNCEMENT_TIME_MS = 1000;

const AFTER_RELOAD = 'toast-after-reload';

export interface Toast {
  kind: 'success' | 'error' | 'warning' | 'info';
  text: string;
  title?: string;
  timeOut: number;
  isRead?: boolean;
}

type ToastContent = Pick<Toast, 'kind' | 'text' | 'title'>;

/**
 * 70 ms per character, between 5 and 20 seconds: 40 characters give 2800, raised to 5000, 100 give
 * 7000, and 300 give 21,000, cut to 20,000.
 */
const readingTimeMs = ({ title = '', text }: ToastContent) =>
  Math.min(20_000, Math.max(5000, 70 * (title.length + text.length)));

/** Shows short messages. Callers pass translated texts. */
@Injectable({ providedIn: 'root' })
export class Toasts {
  private readonly shown = signal<readonly Toast[]>([]);
  readonly list = this.shown.asReadonly();
  private readonly ends = new Map<Toast, ReturnType<typeof setTimeout>>();

  constructor() {
    const kept = safeSessionStorage.get(AFTER_RELOAD);
    // Removed right after reading, so that the toast appears after one reload only.
    safeSessionStorage.remove(AFTER_RELOAD);
    if (kept) this.show(JSON.parse(kept));
  }

  success(text: string, title?: string, options?: ToastOptions): void {
    this.show({ kind: 'success', text, title }, options);
  }

  error(text: string, title?: string, options?: ToastOptions): void {
    this.show({ kind: 'error', text, title }, options);
  }

  warning(text: string, title?: string, options?: ToastOptions): void {
    this.show({ kind: 'warning', text, title }, options);
  }

  info(text: string, title?: string, options?: ToastOptions): void {
    this.show({ kind: 'info', text, title }, options);
  }

  hold(toast: Toast): void {
    clearTimeout(this.ends.get(toast));
  }

  /**
   * Starts the full time again, not the rest of it. Clearing the old timer first keeps a toast
   * from having two.
   */
  release(toast: Toast): void {
    this.hold(toast);
    if (toast.timeOut)
      this.ends.set(
        toast,
        setTimeout(() => this.dismiss(toast), toast.timeOut),
      );
  }

  dismiss(toast: Toast): void {
    // Must come before the deletion, because it finds the timer in the map.
    this.hold(toast);
    this.ends.delete(toast);
    this.shown.update((toasts) => toasts.filter((other) => other !== toast));
  }

  clear(): void {
    this.shown().forEach((toast) => this.dismiss(toast));
  }

  private show(
    content: ToastContent,
    { timeOut = readingTimeMs(content), afterReload = false }: ToastOptions = {},
  ): void {
    // There is one place in the storage, so a later toast replaces an earlier one. Only the
    // content is kept, and the time limit is computed anew from its length.
    if (afterReload) return void safeSessionStorage.set(AFTER_RELOAD, JSON.stringify(content));
    const { kind, text, title } = content;
    const equal = this.shown().find(
      (other) => other.kind === kind && other.text === text && other.title === title,
    );
    // Still being announced: keep the toast and only restart its time.
    if (equal && !equal.isRead) return this.release(equal);
    // Replace the equal toast, so that screen readers announce the repeated message.
    if (equal) this.dismiss(equal);
    const toast: Toast = { ...content, timeOut };
    // Changes the object without notifying the signal. Lists created later, as in a new dialog,
    // then render it with `aria-live="off"`.
    setTimeout(() => (toast.isRead = true), ANNOUNCEMENT_TIME_MS);
    this.shown.update((toasts) => [...toasts, toast]);
    this.release(toast);
  }
}
