import { Injectable, signal } from '@angular/core';

/** Stores the specialty for a question to the first available doctor. */
@Injectable({ providedIn: 'root' })
export class DynamicDoctorService {
  private readonly chosen = signal<string | null>(null);
  readonly specialty = this.chosen.asReadonly();

  setSpecialty(specialty: string | null): void {
    this.chosen.set(specialty);
  }
}
