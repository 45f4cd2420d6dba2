import { Injectable, signal } from '@angular/core';

export interface ToastOptions {
  /** How long the toast stays, in milliseconds; 0 keeps it until it is tapped. */
  timeOut?: number;
}

export interface Toast {
  kind: 'success' | 'error' | 'warning' | 'info';
  text: string;
  title?: string;
}

/** Short notices about what just happened. Callers pass texts that are translated already. */
@Injectable({ providedIn: 'root' })
export class Toasts {
  private readonly shown = signal<readonly Toast[]>([]);
  readonly list = this.shown.asReadonly();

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

  dismiss(toast: Toast): void {
    this.shown.update((toasts) => toasts.filter((other) => other !== toast));
  }

  private show(toast: Toast, { timeOut = 5000 }: ToastOptions = {}): void {
    this.shown.update((toasts) => [...toasts, toast]);
    if (timeOut) setTimeout(() => this.dismiss(toast), timeOut);
  }
}
