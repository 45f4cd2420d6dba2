import { Pipe, PipeTransform } from '@angular/core';
import { DoctorDocumentsSettings } from '@model/tables/documents';
import { VETERINARY_CATEGORY } from '@model/tables/specialties';

const { certificate } = DoctorDocumentsSettings;

const certificates: Partial<Record<string, string>> = {
  Psihologie: certificate.displayNamePsych,
  Farmacie: certificate.displayNamePharma,
  [VETERINARY_CATEGORY]: certificate.displayNameVet,
};

/** A document's name, the membership certificate's being told by the doctor's specialty. */
@Pipe({ name: 'alternateDocName' })
export class AlternateDocNamePipe implements PipeTransform {
  transform(displayName: string, specialty: string | undefined): string {
    return (displayName === certificate.displayName && specialty && certificates[specialty]) || displayName;
  }
}
