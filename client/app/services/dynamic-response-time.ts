/*
 * Finds the response time of a specialty in a single settings record, which lists the specialties
 * and their times separately. `dynamicResponseTime` subscribes to that record and computes its
 * answer again when the record or the specialty changes.
 */
import { computed, Signal } from '@angular/core';
import { liveRecord } from '@app/data/collection';
import { Settings } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { DynamicQuestionsCategories } from '@model/records/settings-record';
import { DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS, settings } from '@model/tables/limits';

const name = settings.DYNAMIC_QUESTIONS_CATEGORIES;

/** The response time of specialties without a stored response time. */
export const defaultResponseTime = `<${DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS} oră`;

export const dynamicQuestions = () =>
  liveRecord(Settings, (record) => record.name === name) as Signal<DynamicQuestionsCategories | undefined>;

/**
 * The result is undefined while loading, null if the specialty isn't listed, and otherwise a text.
 */
export function dynamicResponseTime(
  specialty: () => string | null | undefined,
): Signal<string | null | undefined> {
  const { ready, isRefused } = subscribeTo('settingsByName', () => [name]);
  const record = dynamicQuestions();
  return computed(() => {
    const category = specialty() ?? '';
    // A refused subscription ends the wait as well, and then gives null.
    if (!record() && !ready() && !isRefused()) return undefined;
    if (!record()?.categories?.[category]) return null;
    // `||` also replaces an empty stored time with the default.
    return record()?.categories_response_time?.[category] || defaultResponseTime;
  });
}
