/*
 * Offers a video as an extra option of the question, with advice, a picker for one file and a
 * player inside the option. The checkbox is bound to a control of the wizard's form, while the
 * video itself is kept in QuestionAttachments. The picker adds the file there, the player appears
 * once its state is "stored", and switching the option off empties the list.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { VideoPlayer } from '@app/kit/attachments/video-player';
import { FilePicker } from '@app/services/uploads/file-picker';
import { VIDEOS_BASE_URL } from '@model/deployment';
import { VIDEO_MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';
import { ExtraCheckbox } from './extra-checkbox';
import { extraPrice } from './extra-price';
import { QuestionAttachments } from './question-attachments';
import { WizardStore } from './wizard-store';

@Component({
  selector: 'video-extra',
  template: `
    <extra-option
      [control]="store.form.controls.attachVideo"
      [name]="'Adaugă video' | i18n"
      isPriceBeside
      [price]="price() && price() + ' / video'"
      event="ToggleVideoAttachment"
      (toggled)="toggle($event)"
    >
      <div class="ui info message">
        <b>{{ 'Este important să atașezi videoclipuri de calitate' | i18n }}</b>
        <ul>
          <li>{{ 'Ai grijă ca videoclipul să fie bine focalizat și iluminat' | i18n }}</li>
        </ul>
      </div>
      @let video = attachments.video();
      @if (video?.state === 'stored') {
        <video-player [address]="addressOf(video!.uuid)" />
      }
      <file-picker
        fieldId="embedvideoinput"
        [max]="1"
        [uploads]="attachments.videos"
        [label]="'Adaugă videoclip' | i18n"
        [caption]="'Videoclip' | i18n"
        accept="video/mp4,video/x-m4v,video/quicktime,video/*"
        tooLarge="{{ 'Mărimea videoclipului nu trebuie să depășească' | i18n }} {{ largest }}MB"
        (chosen)="attachments.addVideo($event)"
      />
    </extra-option>
  `,
  styleUrl: './extra-content.css',
  imports: [TranslatePipe, ExtraCheckbox, FilePicker, VideoPlayer],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoExtra {
  protected readonly attachments = inject(QuestionAttachments);
  protected readonly store = inject(WizardStore);

  protected readonly largest = VIDEO_MAX_ATTACHMENT_SIZE_MB;
  /**
   * The template adds " / video" only to a truthy price, so the suffix never stands alone.
   */
  protected readonly price = extraPrice('video');

  /**
   * Called by the template only for a stored video. The fragment `#t=0.1` asks the browser to
   * start a tenth of a second into the video, and isn't sent to the server.
   */
  protected addressOf(uuid: string): string {
    return `${VIDEOS_BASE_URL}/${this.attachments.folder()}/${uuid}#t=0.1`;
  }

  protected toggle(isOn: boolean): void {
    // Switching the option on leaves the list as it is. Switching it off clears the list, so that
    // no video stays attached to an option that isn't selected.
    if (!isOn) this.attachments.videos.clear();
  }
}
