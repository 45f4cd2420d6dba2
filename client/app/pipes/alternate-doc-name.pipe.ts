/*
 * Lets templates call documentName directly, with the pipe's arguments as its parameters.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { documentName } from '@model/rules/documents';

@Pipe({ name: 'alternateDocName' })
export class AlternateDocNamePipe implements PipeTransform {
  readonly transform = documentName;
}
