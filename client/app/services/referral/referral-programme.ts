/*
 * Provides the state and the copy action of a referral page, for doctors or for ambassadors. The
 * chosen entry of `programmes` supplies the server methods and the profile to read. From the
 * current user comes a member, whose id drives the requests for the code and its uses, and whose
 * absence leads to a redirect. Call `referralProgramme` in an injection context, because it
 * injects its services.
 */
import { computed, inject, Signal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { MethodResource, methodResource } from '@app/data/method-resource';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { clipboard } from '@app/kit/clipboard';
import { navigateWhen } from '@app/services/navigate-when';
import type { ReferralUse } from '@model/contract/referrals';
import type { User } from '@model/records/user';
import { FlagTypes } from '@model/tables/feature-flags';

/**
 * Both entries need the same keys, because `referralProgramme` reads them without knowing the
 * kind.
 */
const programmes = {
  doctor: {
    flag: FlagTypes.DOCTOR_REFERRALS,
    generateCode: 'generateDoctorReferralCode',
    getUses: 'getDoctorReferrals',
    markSeen: 'markDoctorReferralCodeSeen',
    channel: 'doctor-invite-code',
    sender: 'Doctorul',
    profileOf: ({ doctorProfile }: User) => doctorProfile,
    isSeen: ({ doctorProfile }: User) => doctorProfile?.referralCodeSeen,
  },
  ambassador: {
    flag: FlagTypes.AMBASSADOR_REFERRALS,
    generateCode: 'generateAmbassadorReferralCode',
    getUses: 'getAmbassadorReferrals',
    markSeen: 'markAmbassadorReferralCodeSeen',
    channel: 'ambassador-invite-code',
    sender: 'Utilizatorul',
    profileOf: ({ patientProfile }: User) => patientProfile,
    isSeen: ({ patientProfile }: User) => patientProfile?.ambassadorReferralCodeSeen,
  },
} as const;

/**
 * A failed request has also stopped loading, so both signals are checked.
 */
const hasLoaded = ({ isLoading, hasFailed }: MethodResource<unknown>) => !isLoading() && !hasFailed();

export interface ReferralProgramme {
  readonly referralCode: Signal<string | undefined>;
  readonly referrals: Signal<readonly ReferralUse[] | undefined>;
  readonly error: Signal<boolean>;
  readonly isReady: Signal<boolean>;
  /** Copies the referral code, or an invitation that contains the code, and notifies the platform's staff. */
  copy(text: string, isMessage: boolean): Promise<void>;
}

/** Loads the user's referral code and its uses. Users who can't take part are redirected to their profile. */
export function referralProgramme(kind: keyof typeof programmes): ReferralProgramme {
  const { flag, generateCode, getUses, markSeen, channel, sender, profileOf, isSeen } = programmes[kind];
  const { loadedUser, user, isImpersonating } = inject(Accounts);
  const connection = inject(PlatformConnection);
  const copyToClipboard = clipboard();
  const router = inject(Router);

  // Undefined without the profile that this programme needs. Otherwise the profile is put under
  // one name, so that the code below works for both kinds.
  const member = computed(() => {
    const current = user();
    const profile = current && profileOf(current);
    return profile && { ...current, profile };
  });
  const isOn = methodResource('fetchFlagState', () => [flag]);
  // The first request creates the code, so don't send it while an administrator impersonates the user.
  const owner = computed(() => {
    const current = member();
    return current && isImpersonating() && !isSeen(current) ? undefined : current?._id;
  });
  const referralCode = methodResource(generateCode, () => [owner()]);
  // Uses the member's id instead of `owner`, so the uses are also requested when the code is held
  // back during impersonation.
  const referrals = methodResource(getUses, () => [member()?._id]);

  // A flag that is still loading or couldn't be loaded redirects nobody, and a missing profile
  // counts only once the user has loaded.
  navigateWhen(
    () => (hasLoaded(isOn) && !isOn.value()) || (!!loadedUser() && !member()),
    () => router.navigate(['/profile/overview']),
  );
  // Skipped during impersonation, so that `isSeen` stays false until the user has come here in
  // person. The check in `owner` relies on this.
  onFirstValue(
    member,
    (current) => !isSeen(current) && connection.callUnlessImpersonating(markSeen, current._id),
  );

  // `isReady` also becomes true if the code couldn't be loaded, which `error` then tells, but a
  // failed request for the uses keeps it false.
  return {
    referralCode: referralCode.value,
    referrals: computed(() => (member() && hasLoaded(referrals) ? (referrals.value() ?? []) : undefined)),
    error: referralCode.hasFailed,
    isReady: computed(() => !!member() && !referralCode.isLoading() && hasLoaded(referrals)),
    // The staff are notified only if the copying succeeded, and the caller doesn't wait for that
    // notice. Requires a member.
    async copy(text, isMessage) {
      const what = isMessage ? 'mesajul' : 'codul';
      if (!(await copyToClipboard(text, `Ai copiat ${what} cu succes`))) return;
      const { _id, profile } = member()!;
      const who = `${sender} ${profile.firstName} ${profile.lastName} (${_id})`;
      const notice = `${who} intenționează să distribuie ${what}:${isMessage ? '\n' : ''} ${text}`;
      // The triple backticks make Slack show the notice as a literal block, with the line breaks
      // of an invitation intact.
      void connection.call('logSlackMessage', `\`\`\`${notice}\`\`\``, channel);
    },
  };
}
