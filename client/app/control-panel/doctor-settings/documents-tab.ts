/*
 * Splits the known document kinds into account verification and contract documents, and shows a
 * row for each kind, whether or not the doctor has uploaded it. The rows share one file dialog:
 * each emits the file to view, and the tab opens it there.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '@model/tables/documents';
import { DoctorDocumentComponent } from './doctor-document';
import { DoctorPart } from './doctor-part';

/**
 * Rows appear in the order of the settings table.
 */
const keys = Object.keys(DoctorDocumentsSettings) as DoctorDocumentKey[];
const isForVerification = (key: DoctorDocumentKey) => !!DoctorDocumentsSettings[key].isVerificationDoc;

@Component({
  selector: 'documents-tab',
  template: `
    <h2>Documente verifcare cont</h2>
    @for (key of verificationKeys; track key) {
      <doctor-document [doctor]="doctor()" [key]="key" (viewed)="viewer.open($event)" />
    }
    <h2>Documente contract</h2>
    @if (profile().verified && !profile().activeContractDocument) {
      <div class="ui warning visible message">
        <div class="header">Nu este setat niciun contract activ!</div>
      </div>
    }
    @for (key of contractKeys; track key) {
      <doctor-document [doctor]="doctor()" [key]="key" (viewed)="viewer.open($event)" />
    }
    <file-dialog #viewer savesByKind />
  `,
  styles: `
    :host {
      display: block;
    }
    h2:not(:first-child) {
      margin-top: 2rem;
    }
  `,
  imports: [DoctorDocumentComponent, FileDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DocumentsTab extends DoctorPart {
  protected readonly verificationKeys = keys.filter(isForVerification);
  /**
   * The exact complement of the list above, so a new kind in the table appears in one of the two
   * sections and never in both.
   */
  protected readonly contractKeys = keys.filter((key) => !isForVerification(key));
}
