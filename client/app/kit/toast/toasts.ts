import { Injectable, signal, untracked } from '@angular/core';
import { safeSessionStorage } from '@app/data/browser-storage';

export interface ToastOptions {
  /** How long the toast stays, in milliseconds, where that isn't as long as its text takes; 0 keeps it until it is tapped. */
  timeOut?: number;
  /** Told once the page has been loaded anew, which is about to happen. */
  afterReload?: boolean;
}

/** How long screen readers may take to notice a toast. */
const READING_TIME = 1000;

const AFTER_RELOAD = 'toast-after-reload';

export interface Toast {
  kind: 'success' | 'error' | 'warning' | 'info';
  text: string;
  title?: string;
  timeOut: number;
  /** Screen readers have had the time to read it out. */
  isRead?: boolean;
}

type ToastContent = Pick<Toast, 'kind' | 'text' | 'title'>;

/** Some read slowly, or look up late. */
const timeToRead = ({ title = '', text }: ToastContent) => Math.max(5000, 70 * (title.length + text.length));

/** Short notices about what just happened. Callers pass texts that are translated already. */
@Injectable({ providedIn: 'root' })
export class Toasts {
  private readonly shown = signal<readonly Toast[]>([]);
  readonly list = this.shown.asReadonly();
  private readonly ends = new Map<Toast, ReturnType<typeof setTimeout>>();

  constructor() {
    const kept = safeSessionStorage.get(AFTER_RELOAD);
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

  /** Stops the toast's time, while somebody reads it. */
  hold(toast: Toast): void {
    clearTimeout(this.ends.get(toast));
  }

  /** Gives the toast its whole time, from now on. */
  release(toast: Toast): void {
    this.hold(toast);
    if (toast.timeOut)
      this.ends.set(
        toast,
        setTimeout(() => this.dismiss(toast), toast.timeOut),
      );
  }

  dismiss(toast: Toast): void {
    this.hold(toast);
    this.ends.delete(toast);
    this.shown.update((toasts) => toasts.filter((other) => other !== toast));
  }

  /** What they were about is over. */
  clear(): void {
    untracked(this.shown).forEach((toast) => this.dismiss(toast));
  }

  private show(
    content: ToastContent,
    { timeOut = timeToRead(content), afterReload = false }: ToastOptions = {},
  ): void {
    if (afterReload) return void safeSessionStorage.set(AFTER_RELOAD, JSON.stringify(content));
    const { kind, text, title } = content;
    const equal = untracked(this.shown).find(
      (other) => other.kind === kind && other.text === text && other.title === title,
    );
    if (equal && !equal.isRead) return this.release(equal);
    // Told once more, it is read out once more.
    if (equal) this.dismiss(equal);
    const toast: Toast = { ...content, timeOut };
    setTimeout(() => (toast.isRead = true), READING_TIME);
    this.shown.update((toasts) => [...toasts, toast]);
    this.release(toast);
  }
}
