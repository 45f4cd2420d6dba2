/*
 * Guides a doctor through the papers needed to join, in two sets: verification documents, which
 * are fixed, and contract documents, which depend on the profile. The profile signal drives the
 * rest, so the flags and the contract list update as the profile changes.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { MailLink } from '@app/kit/mail-link';
import { BackBar } from '@app/kit/back-bar';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { ownDoctorProfile } from '@app/services/own-doctor';
import { GENERAL_EMAIL, publicSettings, publicSiteUrl } from '@model/deployment';
import { awaitsCall, doctorDocumentsComplete } from '@model/rules/documents';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '@model/tables/documents';
import { OwnDocument } from './own-document';

/**
 * Object.keys returns plain strings, so the cast restores the key type. The settings table's order
 * carries over to both document lists.
 */
const keys = Object.keys(DoctorDocumentsSettings) as DoctorDocumentKey[];

@Component({
  selector: 'doctor-onboarding',
  templateUrl: './doctor-onboarding.html',
  styles: `
    .tools {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
      margin-top: 0.75rem;
    }
  `,
  imports: [MailLink, BackBar, FileDialog, SystemBrowserDirective, OwnDocument],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorOnboardingComponent {
  protected readonly profile = ownDoctorProfile();
  /**
   * False while the profile is loading, so the doctor isn't told too early that everything is
   * done.
   */
  protected readonly allDocumentsVerified = computed(
    () => !!this.profile() && doctorDocumentsComplete(this.profile()!),
  );
  protected readonly awaitsCall = computed(() => !!this.profile() && awaitsCall(this.profile()!));

  protected readonly verificationDocuments = keys.filter(
    (key) => DoctorDocumentsSettings[key].isVerificationDoc,
  );
  /**
   * Stays empty until forceShowContract is set. Then a key is listed if it isn't a verification
   * document and the doctor's own entry marks it as required; a key without an entry is left out.
   */
  protected readonly contractDocuments = computed(() => {
    const { forceShowContract, documents } = this.profile() ?? {};
    const isAsked = (key: DoctorDocumentKey) => documents?.[key]?.required;
    return forceShowContract
      ? keys.filter((key) => !this.verificationDocuments.includes(key) && isAsked(key))
      : [];
  });

  protected readonly contactEmail = GENERAL_EMAIL;
  protected readonly tools = [
    { name: 'Cam Scanner', url: publicSettings.camScannerUrl ?? publicSiteUrl('cam-scanner') },
    { name: 'PDF24 Tools', url: publicSettings.pdf24ToolsUrl ?? publicSiteUrl('pdf24-tools') },
  ];
}
