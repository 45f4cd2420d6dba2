/*
 * Shows a dialog with four tabs of settings for the user chosen through open(). The user becomes a
 * list of at most one doctor, which the template loops over to create the tabs and pass the doctor
 * down. A signal holds the active tab, and the other tabs are only hidden. The dialog is locked
 * while the contract form is being submitted, and it hides itself when the user is deleted.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { KV_MODAL } from '@app/kit/modal/modal';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';
import { ContractTab } from './contract-tab';
import { DocumentsTab } from './documents-tab';
import { FeesTab } from './fees-tab';
import { ProfileTab } from './profile-tab';

/**
 * The ids are compared with activeTab() in the template. `as const` keeps them as literal types,
 * so activeTab accepts only these four.
 */
const tabs = [
  { id: 'settings', name: 'Setări', icon: 'sliders horizontal' },
  { id: 'documents', name: 'Documente', icon: 'copy outline' },
  { id: 'contract', name: 'Contract', icon: 'file alternate outline' },
  { id: 'fees', name: 'Onorarii', icon: 'money bill alternate outline' },
] as const;

/** The administrators' settings for a doctor. Hidden tabs stay in the page, so that unsaved text isn't lost. */
@Component({
  selector: 'doctor-settings',
  template: `
    <kv-modal
      noActions
      title="Setări profil doctor"
      [isLocked]="!!contractTab()?.submitContractForm?.isBusy()"
    >
      <modal-content>
        @for (doctor of doctors(); track doctor._id) {
          <user-heading [user]="doctor" />
          <div class="tabs" role="group" aria-label="Setări">
            @for (tab of tabs; track tab.id) {
              <button
                type="button"
                class="ui button"
                [attr.aria-pressed]="tab.id === activeTab()"
                (click)="activeTab.set(tab.id)"
              >
                <i class="{{ tab.icon }} icon" aria-hidden="true"></i>
                {{ tab.name }}
              </button>
            }
          </div>
          <profile-tab [doctor]="doctor" [hidden]="activeTab() !== 'settings'" />
          <documents-tab [doctor]="doctor" [hidden]="activeTab() !== 'documents'" />
          <contract-tab [doctor]="doctor" [hidden]="activeTab() !== 'contract'" />
          <fees-tab [doctor]="doctor" [hidden]="activeTab() !== 'fees'" />
        }
      </modal-content>
    </kv-modal>
  `,
  styles: `
    .tabs {
      display: grid;
      grid-template-columns: repeat(4, 1fr);
      gap: 0.35rem;
      margin-bottom: 1.25rem;
    }
    .tabs > .button {
      margin: 0;
    }
    @media (max-width: 767px) {
      .tabs {
        grid-template-columns: 1fr 1.3fr 1fr 1fr;
      }
      .tabs > .button {
        display: flex;
        flex-direction: column;
        align-items: center;
        padding: 0.5rem 0;
        font-size: var(--text-small);
      }
    }
  `,
  imports: [ContractTab, DocumentsTab, FeesTab, ProfileTab, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorSettingsComponent extends UserDialog {
  /** A list with at most one doctor, so that `@for` creates new tabs when the doctor changes. */
  protected readonly doctors = computed(() => {
    // A user without a doctor profile gives an empty list, so no tab has to cope with a missing
    // profile. A new record with the same _id keeps the tabs and their unsaved text, while another
    // _id replaces them.
    const user = this.user();
    return user?.doctorProfile ? [user] : [];
  });

  /**
   * Undefined while no doctor is shown, hence the optional chaining in `isLocked`.
   */
  protected readonly contractTab = viewChild(ContractTab);
  protected readonly tabs = tabs;
  /**
   * Held outside the loop, so the chosen tab stays active when the doctor changes.
   */
  protected readonly activeTab = signal<(typeof tabs)[number]['id']>('settings');

  constructor() {
    super();
    effect(() => {
      // Only isDeleted() should trigger the effect. Without untracked(), signals read by modal()
      // or hide() would trigger it too.
      if (this.isDeleted()) untracked(() => this.modal().hide());
    });
  }

  override open(userId: string): void {
    super.open(userId, { autofocus: false });
  }
}
