/*
 * Holds the state of the tests and medical imaging that a patient adds to a question. Each row
 * joins a form with its uploads and derives signals from both: the value to send, whether it is
 * complete and whether its uploads are ready. Rows keeps the list and gives every row an injector
 * of its own, so that a row's resources end when it is removed. Rows therefore have to be created
 * through add, not directly.
 */
import {
  computed,
  createEnvironmentInjector,
  DestroyRef,
  EnvironmentInjector,
  inject,
  runInInjectionContext,
  signal,
} from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { textControl } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { fileUploads, pdfEnding } from '@app/services/uploads/file-uploads';
import type { MedicalTestSubtype } from '@model/records/medical-test';
import type {
  MedicalImagisticEntry,
  MedicalTestEntry,
  SupportedMedicalTest,
} from '@model/records/question-form';
import { FILE_LIMIT, temporaryFolder } from './question-attachments';

const { required, maxLength } = Validators;

export const MAX_LINK_INFO_CHARS = 250;

/**
 * A function, so that each row gets separate uploads, made while that row is being constructed.
 */
const reportUploads = () => fileUploads({ folder: temporaryFolder(), nameOf: pdfEnding, limit: FILE_LIMIT });

/**
 * A test needs a type, a subtype and at least one report before it counts as complete.
 */
export class MedicalTestRow {
  /**
   * Tells the two row classes apart where either may occur, and is also the key under which their
   * offers are found.
   */
  readonly of = 'tests';
  /**
   * The subtype starts disabled, as there is nothing to choose before the type is known. A
   * disabled control takes no part in validation, so its required rule applies only from then on.
   */
  readonly form = new FormGroup({
    medicalTestType: new FormControl<SupportedMedicalTest | null>(null, required),
    medicalTestSubtype: new FormControl<MedicalTestSubtype | null>({ value: null, disabled: true }, required),
  });
  readonly choice = this.form.controls.medicalTestType;
  readonly reports = reportUploads();

  private readonly fields = formValue(this.form);
  readonly type = computed(() => this.fields().medicalTestType);
  readonly value = computed((): MedicalTestEntry => ({
    ...this.fields(),
    files: [...this.reports.files()],
    attachmentSize: this.reports.size(),
  }));
  readonly isComplete = computed(() => {
    const { medicalTestType, medicalTestSubtype } = this.fields();
    const hasReports = !this.reports.isEmpty() && !this.reports.isTooLarge();
    return !!medicalTestType && !!medicalTestSubtype && hasReports;
  });
  readonly isReady = this.reports.areReady;

  /**
   * Every change of the type passes here, whether by the patient, a restored draft or renewChoice.
   * The subscription needs no clean-up, since both controls belong to the same form.
   */
  constructor() {
    const { medicalTestSubtype: subtype } = this.form.controls;
    this.choice.valueChanges.subscribe((type) => (type ? subtype.enable() : subtype.disable()));
  }

  /**
   * Replaces the chosen test by its current version. The subtype is looked up again by id, because
   * the new version has its own objects: if "b" was chosen and only "a" and "c" are left, it
   * becomes null and the row is incomplete. The raw value is read because it includes a disabled
   * subtype.
   */
  renewChoice(test: SupportedMedicalTest): void {
    const { medicalTestSubtype: chosen } = this.form.getRawValue();
    const medicalTestSubtype = test.subtypes.find((subtype) => subtype._id === chosen?._id) ?? null;
    this.form.setValue({ medicalTestType: test, medicalTestSubtype });
  }

  /**
   * Reports go along with the subtype, as they were added for the former type.
   */
  clearDetails(): void {
    this.form.controls.medicalTestSubtype.reset();
    this.reports.clear();
  }
}

/**
 * Imaging comes either from an uploaded archive or from a link. Both are kept when the mode
 * changes, so switching back loses nothing.
 */
export class MedicalImagisticRow {
  readonly of = 'imaging';
  /**
   * The link is required even in upload mode, where the patient need not enter one. Completeness
   * is therefore worked out in isComplete from the fields and not from the validity of the form.
   */
  readonly form = new FormGroup({
    uploadMode: new FormControl<MedicalImagisticEntry['uploadMode']>('upload', { nonNullable: true }),
    uploadLink: textControl([required]),
    uploadLinkInfo: textControl([maxLength(MAX_LINK_INFO_CHARS)]),
    medicalImagisticType: new FormControl<SupportedMedicalTest | null>(null, required),
    medicalImagisticSubtype: new FormControl<MedicalTestSubtype[]>([], {
      nonNullable: true,
      validators: required,
    }),
  });
  readonly choice = this.form.controls.medicalImagisticType;
  readonly archives = fileUploads({
    folder: temporaryFolder(),
    keyEnding: '-archive',
    inParts: true,
  });
  readonly reports = reportUploads();

  private readonly fields = formValue(this.form);
  /** Login instructions for the website with the medical images. */
  readonly linkInfo = computed(() => this.fields().uploadLinkInfo);
  private readonly isLinkInfoValid = computed(() => this.linkInfo().length <= MAX_LINK_INFO_CHARS);
  readonly isLink = computed(() => this.fields().uploadMode === 'link');
  readonly type = computed(() => this.fields().medicalImagisticType);
  /**
   * Lists only archives that are fully stored; one that is still uploading or has failed is left
   * out. The link and the archives are both included, whichever mode is selected.
   */
  readonly value = computed((): MedicalImagisticEntry => ({
    ...this.fields(),
    // Omit instructions that are too long: in upload mode, the patient can't see and correct them.
    uploadLinkInfo: this.isLinkInfoValid() ? this.linkInfo() : '',
    archive: this.archives
      .items()
      .filter(({ state }) => state === 'stored')
      .map(({ uuid, type, name }) => ({ uuid, type, name })),
    files: [...this.reports.files()],
    attachmentFileSize: this.reports.size(),
    attachmentArchiveSize: this.archives.size(),
  }));
  /** True if the patient has entered a link or added an archive, whichever of the two is selected. */
  readonly hasImaging = computed(() => !!this.fields().uploadLink || !this.archives.isEmpty());
  /**
   * Looks only at the selected mode. With a link entered, no archive and the mode on upload, this
   * is false while hasImaging is true.
   */
  readonly hasSource = computed(() =>
    this.isLink() ? !!this.fields().uploadLink : !this.archives.isEmpty(),
  );
  /**
   * Reports are optional here, unlike for tests: none at all is fine, as long as those present
   * aren't too large.
   */
  readonly isComplete = computed(() => {
    const { medicalImagisticType, medicalImagisticSubtype } = this.fields();
    const isDescribed = !!medicalImagisticType && medicalImagisticSubtype.length > 0;
    return this.hasValidSource() && isDescribed && !this.reports.isTooLarge();
  });
  /**
   * In link mode an archive that is still uploading doesn't hold the row back.
   */
  readonly isReady = computed(() => (this.isLink() || this.archives.areReady()) && this.reports.areReady());

  hasValidSource(): boolean {
    return this.hasSource() && (!this.isLink() || this.isLinkInfoValid());
  }

  /**
   * The segments are kept all or none: if three were chosen and only two are still offered, the
   * list becomes empty and the patient has to choose again. They are compared before the form is
   * patched, because hasSegment reads its current value. Mode and link stay as they are.
   */
  renewChoice(imaging: SupportedMedicalTest): void {
    const { medicalImagisticSubtype: chosen } = this.form.getRawValue();
    const offered = imaging.subtypes.filter((segment) => this.hasSegment(segment));
    const medicalImagisticSubtype = offered.length === chosen.length ? offered : [];
    this.form.patchValue({ medicalImagisticType: imaging, medicalImagisticSubtype });
  }

  /**
   * The control is non-nullable, so the reset brings back the empty list. Archives, link and
   * reports are kept.
   */
  clearDetails(): void {
    this.form.controls.medicalImagisticSubtype.reset();
  }

  setMode(mode: MedicalImagisticEntry['uploadMode']): void {
    this.form.controls.uploadMode.setValue(mode);
  }

  /**
   * Compares ids, since the same segment may be a different object after the offer was renewed or
   * a draft restored.
   */
  hasSegment({ _id }: MedicalTestSubtype): boolean {
    return this.fields().medicalImagisticSubtype.some((segment) => segment._id === _id);
  }

  /**
   * Sets a new array each time instead of changing the old one, so that signals comparing by
   * identity notice the change.
   */
  toggleSegment(segment: MedicalTestSubtype): void {
    const { medicalImagisticSubtype: segments } = this.form.controls;
    segments.setValue(
      this.hasSegment(segment)
        ? segments.value.filter(({ _id }) => _id !== segment._id)
        : [...segments.value, segment],
    );
  }
}

export class Rows<Row extends MedicalTestRow | MedicalImagisticRow> {
  private readonly injector = inject(EnvironmentInjector);
  private readonly lives = new Map<Row, EnvironmentInjector>();
  private readonly rows = signal<readonly Row[]>([]);

  readonly list = this.rows.asReadonly();
  /**
   * Also true for an empty list, so a caller that needs at least one row has to check that
   * separately.
   */
  readonly areComplete = computed(() => this.rows().every((row) => row.isComplete()));

  constructor(private readonly create: () => Row) {
    // Keep the rows: their question may still be sent after the form has closed.
    inject(DestroyRef).onDestroy(() => this.lives.forEach((life) => life.destroy()));
  }

  /**
   * Runs the factory in the new row's own injector, so whatever it injects for clean-up follows
   * the life of that row and not of the whole list.
   */
  add(): Row {
    const life = createEnvironmentInjector([], this.injector);
    const row = runInInjectionContext(life, this.create);
    this.lives.set(row, life);
    this.rows.update((rows) => [...rows, row]);
    return row;
  }

  /**
   * The row leaves the list before its injector is destroyed, so no reader of the list finds a row
   * that has already ended.
   */
  remove(row: Row): void {
    this.rows.update((rows) => rows.filter((other) => other !== row));
    this.lives.get(row)?.destroy();
    this.lives.delete(row);
  }

  /**
   * Safe to loop over while removing, because remove puts a new array in the signal and leaves
   * this one unchanged.
   */
  clear(): void {
    this.rows().forEach((row) => this.remove(row));
  }
}
