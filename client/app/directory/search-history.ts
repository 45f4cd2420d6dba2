/*
 * Keeps the search history in one of two places, chosen by whether there is a user id: the user's
 * record or the browser's storage. Reading and recording make the same choice, so a visitor's
 * entries don't mix with an account's.
 */
import { inject, Injectable } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { currentTime } from '@app/data/clock';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import { decodeRecord, encodeRecord } from '@app/services/base64-json';
import { SEARCH_HISTORY } from '@app/services/helpers.service';
import type { SearchPick } from '@model/contract/directory';
import type { SearchHistoryEntry } from '@model/records/user';
import { getNewSearchHistory } from '@model/rules/search';

/** The doctors and specialties that the user has chosen. Visitors' choices are stored in the browser. */
@Injectable({ providedIn: 'root' })
export class SearchHistory {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  /** Newest first. */
  entries(): SearchHistoryEntry[] {
    // While a signed-in user's record is loading, the result is empty, not the visitor's history.
    return (this.accounts.userId() ? this.accounts.user()?.searchHistory : this.ofVisitor()) ?? [];
  }

  record(pick: SearchPick): void {
    if (this.accounts.userId()) {
      this.connection.callUnlessImpersonating('saveSearchHistory', pick);
      return;
    }
    const { type, ...picked } = pick;
    const history = getNewSearchHistory({ type, count: 1, ...picked }, this.ofVisitor(), currentTime());
    safeLocalStorage.set(SEARCH_HISTORY, encodeRecord(history));
  }

  private ofVisitor(): SearchHistoryEntry[] {
    const history = decodeRecord(safeLocalStorage.get(SEARCH_HISTORY));
    // One damaged entry discards the whole history: `[null]` is read as `[]`, and the next choice
    // then overwrites it.
    return Array.isArray(history) && history.every((entry) => entry?.type) ? history : [];
  }
}
