import { Pipe, PipeTransform } from '@angular/core';
import type { ValueType } from '@model/tables/codes';

const units: Record<ValueType, string> = { PERCENTAGE: '%', FLAT: 'lei' };

/** Returns the unit of a discount code's value: "%" or "lei". */
export const unitOf = (kind: ValueType | null | undefined): string => (kind && units[kind]) ?? '';

@Pipe({ name: 'valueType' })
export class ValueTypePipe implements PipeTransform {
  readonly transform = unitOf;
}
