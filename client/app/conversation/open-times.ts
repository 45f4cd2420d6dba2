import { computed } from '@angular/core';
import { answerOf } from '@app/data/answer-of';
import { movingTime } from '@app/data/clock';
import type { ConsultationDate } from '@model/records/video-meeting';
import { consultationMoment } from '@model/rules/consultation-dates';

/** Follows which of the times proposed for a consultation can still be had: the doctor may promise some to others. */
export function openTimes(questionId: () => string, times: () => readonly ConsultationDate[] | undefined) {
  const now = movingTime();
  const answer = answerOf(
    'consultationDatesAreOpen',
    () => {
      const asked = times();
      return asked?.length ? [questionId(), [...asked]] : null;
    },
    { anewWith: computed(() => Math.floor(now().getTime() / 60_000)) },
  );
  const isOpen = (time: ConsultationDate): boolean => {
    const index = times()!.indexOf(time);
    return consultationMoment(time) > now() && answer.value()?.[index] !== false;
  };
  return {
    isOpen,
    /** Others have to be proposed. */
    isSpent: computed(() => !!times()?.length && !times()!.some(isOpen)),
    lookAgain: () => answer.ask(),
  };
}
