/*
 * Lists discount codes in the control panel, newest first, with filters for type, state and use.
 * `panelList` gets the filter choices, the names of the publication and of the count, and
 * functions that turn the chosen filters into arguments for both. `labelsOf` supplies the labels
 * of a row from the code's age and its number of uses.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { Codes } from '@app/data/collections';
import { liveTime } from '@app/data/clock';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import type { DiscountCode } from '@model/records/discount-code';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { newestFirst } from '@model/rules/sort-order';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import type { RowLabel } from '../shared/row-label';
import { RowLabels } from '../shared/row-labels';
import { CodeDetailsComponent } from './code-details';
import { CodeEditComponent } from './code-edit';
import { CodeUsagesComponent } from './code-usages';
import { DiscountCodesGenerateComponent } from './discount-codes-generate';

@Component({
  selector: 'discount-codes',
  templateUrl: './discount-codes-panel.html',
  imports: [
    KvTooltipDirective,
    IconButton,
    CodeDetailsComponent,
    CodeEditComponent,
    CodeUsagesComponent,
    DiscountCodesGenerateComponent,
    PanelRow,
    PanelTable,
    RowLabels,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DiscountCodesPanelComponent {
  /**
   * `labelsOf` calls this each time it runs, instead of using one fixed time for as long as the
   * panel is open.
   */
  private readonly now = liveTime();

  /**
   * The keys of the choices are what is sent, so `activated` arrives as the text 'true' or
   * 'false', not as a boolean.
   */
  protected readonly list = panelList({
    filters: {
      type: {
        name: 'Fel',
        choices: {
          USER: 'User',
          AMBASSADOR: 'Ambassador',
          REWARD: 'Reward',
          DOCTOR: 'Doctor',
          MARKETING: 'Marketing',
          ADMIN: 'Admin',
        },
        fallback: 'USER',
      },
      activated: { name: 'Stare', choices: { true: 'Active', false: 'Inactive' }, fallback: 'true' },
      used: {
        name: 'Folosire',
        choices: { all: 'Toate', used: 'Folosite', unused: 'Nefolosite' },
        fallback: 'all',
      },
    },
    clearsSearch: true,
    publication: 'codes',
    // Arguments are positional. `FreeQuestionCodeComponent` subscribes to the same publication, so
    // a change of this order affects that call, too.
    args: ({ type, activated, used, search }, ...page) => [type, activated, used, search, ...page],
    count: 'codesCount',
    // The count expects the search text before the state, unlike the publication.
    countArgs: ({ type, search, activated }) => [type, search, activated],
    records: Codes,
    order: newestFirst,
  });

  /**
   * Two usages with a limit of 5 give '2/5'. Missing usages count as 0, so a code without usages
   * and without a limit gives '0/Inf'.
   */
  protected labelsOf({ createdAt, usages, usageLimitGlobal }: DiscountCode): RowLabel[] {
    const age = getHumanRelativeTime(createdAt, true, this.now());
    const uses = usages?.length ?? 0;
    // With `||`, a limit of 0 is shown as 'Inf', too, just like a missing one.
    const limit = usageLimitGlobal || 'Inf';
    return [
      { icons: ['clock'], text: age, tooltip: `Cod creat acum ${age}` },
      {
        icons: ['shopping cart'],
        text: `${uses}/${limit}`,
        tooltip: `Cod folosit de ${uses} ori din ${limit} utilizări posibile`,
      },
    ];
  }
}
