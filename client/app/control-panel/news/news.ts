/*
 * Administers the news for doctors: a page of items, a dialog to add one, a form to edit one in
 * place, and a switch for visibility. The page number comes from the URL and decides which records
 * load. Setting the edited id makes the edit form follow that record, and a finished save clears
 * the id again. The add form is separate and is kept as a draft until the item is added.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { DoctorsNews } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { recordsPage } from '@app/data/records-page';
import { NewsItem } from '@app/doctor-account/news-item';
import { BusyDirective } from '@app/kit/busy';
import { EmptyState } from '@app/kit/empty-state';
import { followRecord, markSaved, formValue } from '@app/kit/form/form-value';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { Loader } from '@app/kit/loader';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { pageInUrl } from '@app/kit/pagination/page-in-url';
import { PaginationBarComponent } from '@app/kit/pagination/pagination-bar';
import { Drafts } from '@app/services/drafts';
import { keepFormDraft } from '@app/services/keep-form-draft';
import { recordActions, userAction } from '@app/services/user-action';
import type { DoctorsNewsItem } from '@model/records/doctors-news-item';
import { DEFAULT_PAGE_SIZE } from '@model/tables/limits';
import { newestFirst } from '@model/rules/sort-order';
import { NewsFields, newsForm } from './news-fields';
import { NewsNotify } from './news-notify';

/**
 * Turns missing texts, or a missing item, into empty strings, so the edit form gets a value for
 * each of its fields.
 */
const textsOf = ({ title = '', meta = '', content = '' }: Partial<DoctorsNewsItem> = {}) => ({
  title,
  meta,
  content,
});

/**
 * The key under which the draft is kept; saving and removing must use the same one.
 */
const DRAFT = 'news';

@Component({
  selector: 'news',
  templateUrl: './news.html',
  styles: `
    .ui.fluid.button {
      margin-block: 1rem;
    }
    pagination-bar {
      margin-top: 1rem;
      text-align: center;
    }
    .actions {
      display: flex;
      flex: none;
      gap: 0.5rem;
      margin-left: auto;
    }
  `,
  imports: [
    KvTooltipDirective,
    IconButton,
    BusyDirective,
    EmptyState,
    Loader,
    NewsFields,
    NewsItem,
    NewsNotify,
    PaginationBarComponent,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class NewsComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  protected readonly addNewsModal = viewChild.required('newsDialog', { read: KvModalComponent });

  protected readonly page = pageInUrl();
  protected readonly news = recordsPage({
    publication: 'doctors-news',
    args: () => [this.page()],
    records: DoctorsNews,
    order: newestFirst,
    size: DEFAULT_PAGE_SIZE,
  });
  /**
   * The count depends on the loaded news, so it is requested again when they change.
   */
  protected readonly totalNews = methodResource('newsCount', () => [], { reloadOn: this.news });

  protected readonly addForm = newsForm();
  protected readonly added = formValue(this.addForm);
  protected readonly editedId = signal<string | undefined>(undefined);
  /** The edited news item, which stays available even if its record is no longer loaded. */
  private readonly edited = linkedSignal<DoctorsNewsItem | undefined, DoctorsNewsItem | undefined>({
    source: () => DoctorsNews.get(this.editedId()),
    // Prefers the loaded record. If item a is being edited and its record goes away, the previous
    // value still has the id a and is kept. After a switch to b, or once the id is cleared, the
    // ids differ and the old item is dropped.
    computation: (stored, before) =>
      stored ?? (before?.value?._id === this.editedId() ? before?.value : undefined),
  });
  /**
   * Adds the edited item at the end if the current page lacks it, so its form stays on the screen
   * after a page change. An item already on the page is not repeated, and undefined passes through
   * while the news load.
   */
  protected readonly shown = computed(() => {
    const [news, edited] = [this.news(), this.edited()];
    return news && edited && !news.some(({ _id }) => _id === edited._id) ? [...news, edited] : news;
  });
  protected readonly editForm = newsForm();

  constructor() {
    // The busy check tells the draft code when the text is being sent.
    keepFormDraft(this.addForm, DRAFT, () => this.addNews.isBusy());
    followRecord(this.editForm, () => textsOf(this.edited()));
  }

  protected edit(newsId: string): void {
    // Comes before the id changes, so unsaved text from the previous item does not stay in the
    // form as if it belonged to the new one.
    this.editForm.reset();
    this.editedId.set(newsId);
  }

  protected readonly addNews = userAction(async () => {
    const { title, meta, content } = this.addForm.getRawValue();
    await this.connection.call('addNews', title, meta, content);
    // Reached only after the server has accepted the item. If the call fails, the draft, the typed
    // text and the dialog all remain for another try.
    this.drafts.remove(DRAFT);
    this.addForm.reset();
    this.addNewsModal().hide();
  }, 'Noutatea nu a putut fi adăugată.');

  protected readonly modifyNews = recordActions(this.editedId)(async (newsId) => {
    // The texts as sent, needed again after the call to tell them from later typing.
    const written = this.editForm.getRawValue();
    await this.connection.call('updateNews', newsId, written.title, written.meta, written.content);
    // During the server call, another news item may have been opened.
    if (this.editedId() !== newsId) return;
    markSaved(this.editForm, written);
    // Closes the form only if nothing is left unsaved. Text typed during the call keeps it open.
    if (this.editForm.pristine) this.editedId.set(undefined);
  }, 'Noutatea nu a putut fi modificată.');

  /**
   * Sends the opposite of the state in the given item, so a public item is hidden and a hidden one
   * is made public.
   */
  protected readonly toggleVisibility = userAction(
    ({ _id, isPublic }: DoctorsNewsItem) => this.connection.call('setNewsVisibility', _id, !isPublic),
    'Vizibilitatea noutății nu a putut fi schimbată.',
  );
}
