/*
 * Builds the list of price lines for sending an existing question to another doctor. The base
 * price comes from that doctor's settings, while the extras are read from the question and priced
 * from the shared table or from their own records.
 */
import type { DoctorProfile } from '../records/doctor-profile';
import type { Question } from '../records/question';
import { QuestionPrices } from '../tables/question-kinds';
import { getPriceSettingsForDoctor } from './prices';
import type { PriceLine } from './question-price';

const { EXTRA_CHARACTERS, EXTRA_PRIORITY, EXTRA_IMAGE, EXTRA_VIDEO } = QuestionPrices;

/**
 * An item without a price counts as 0.
 */
const sumOf = (items: { price?: number }[]): number =>
  items.reduce((total, { price = 0 }) => total + price, 0);

/** What it costs to send a question once more, to another doctor: a new question with the extras of the first. */
export function secondOpinionLines(
  { type, files = [], video, medicalTests = [], medicalImagistics = [] }: Question,
  doctor: Pick<DoctorProfile, 'priceSettings' | 'titleCategory'>,
): PriceLine[] {
  // `!!` turns undefined and 0 into false, the only value that the filter at the end removes.
  const lines: (PriceLine | false)[] = [
    { item: 'question', price: getPriceSettingsForDoctor(doctor)!.basePrice },
    !!type?.extendedChars && { item: 'characters', price: EXTRA_CHARACTERS },
    !!type?.priority && { item: 'priority', price: EXTRA_PRIORITY },
    !!files.length && { item: 'images', price: EXTRA_IMAGE * files.length, count: files.length },
    !!video && { item: 'video', price: EXTRA_VIDEO },
    !!medicalTests.length && { item: 'medicalTests', price: sumOf(medicalTests), count: medicalTests.length },
    !!medicalImagistics.length && {
      item: 'medicalImagistics',
      price: sumOf(medicalImagistics),
      count: medicalImagistics.length,
    },
  ];
  // Comparing with false, instead of testing the price, keeps lines that cost 0.
  return lines.filter((line) => line !== false);
}
