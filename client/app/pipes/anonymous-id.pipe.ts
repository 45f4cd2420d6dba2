/*
 * Makes getAnonymousId callable from templates, with the same parameters and result.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { getAnonymousId } from '@model/rules/anonymous-id';

@Pipe({ name: 'anonymousId' })
export class AnonymousIdPipe implements PipeTransform {
  transform = getAnonymousId;
}
