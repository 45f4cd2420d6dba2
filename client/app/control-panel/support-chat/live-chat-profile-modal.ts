/*
 * Edits the agent's name as a draft and hands it to the shared console on submit. The submit
 * button lies outside the form and is tied to it by the `form` attribute, so a click and the Enter
 * key both end in `setProfile`.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { SupportConsole } from './support-console';

/** Asks support agents for the name that they use in chats. The name is stored on the device. */
@Component({
  selector: 'live-chat-profile',
  template: `
    <kv-modal class="small" title="Setează un nume de profil">
      <modal-content>
        <form id="chat-profile" class="ui form" (submit)="$event.preventDefault(); setProfile()">
          <form-field label="Nume de profil">
            <input #field autocomplete="off" [value]="name()" (input)="name.set(field.value)" />
          </form-field>
        </form>
      </modal-content>
      <modal-actions>
        <button closesModal>
          <i class="close icon" aria-hidden="true"></i>
          Închide
        </button>
        <button form="chat-profile" class="ui primary button" [disabled]="!name()">
          <i class="check icon" aria-hidden="true"></i>
          Setează
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [FormField, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LiveChatProfileModalComponent {
  private readonly console = inject(SupportConsole);
  protected readonly modal = viewChild.required(KvModalComponent);
  /**
   * The draft starts from the console's name when the component is created. Typing changes only
   * this signal, and the console first learns of it in `setProfile`.
   */
  protected readonly name = signal(this.console.agentName());

  open(): void {
    this.modal().show({ allowMultiple: true });
  }

  protected setProfile(): void {
    const name = this.name();
    // An empty name has no first character, which the next line relies on.
    if (!name) return;
    // Only the first letter changes: "echipa noastră" becomes "Echipa noastră".
    this.console.setAgentName(name[0]!.toUpperCase() + name.slice(1));
    this.modal().hide();
  }
}
