import { Pipe, PipeTransform } from '@angular/core';
import type { ValueType } from '@model/tables/codes';

const units: Record<ValueType, string> = { PERCENTAGE: '%', FLAT: 'lei' };

@Pipe({ name: 'valueType' })
export class ValueTypePipe implements PipeTransform {
  transform(kind: ValueType | null | undefined): string {
    return (kind && units[kind]) ?? '';
  }
}
