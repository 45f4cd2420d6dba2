import { ChangeDetectionStrategy, Component } from '@angular/core';
import { Codes } from '@app/data/collections';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { HumanRelativeTimePipe } from '@app/pipes/human-relative-time.pipe';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { CodeDetailsComponent } from './code-details';
import { CodeEditComponent } from './code-edit';
import { CodeUsagesComponent } from './code-usages';
import { DiscountCodesGenerateComponent } from './discount-codes-generate';

/** The discount codes of one kind, and the way to a new marketing code. */
@Component({
  selector: 'discount-codes',
  templateUrl: './discount-codes-panel.html',
  imports: [
    CodeDetailsComponent,
    CodeEditComponent,
    CodeUsagesComponent,
    DiscountCodesGenerateComponent,
    HumanRelativeTimePipe,
    KvTooltipDirective,
    PanelRow,
    PanelTable,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DiscountCodesPanelComponent {
  protected readonly list = panelList({
    filters: {
      type: {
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
      activated: { choices: { true: 'Active', false: 'Inactive' }, fallback: 'true' },
      used: { choices: { all: 'Toate', used: 'Folosite', unused: 'Nefolosite' }, fallback: 'all' },
    },
    clearsSearch: true,
    publication: 'codes',
    args: ({ type, activated, used, search }, skip, limit) => [type, activated, used, search, skip, limit],
    count: 'codesCount',
    countArgs: ({ type, search, activated }) => [type, search, activated],
    records: Codes,
    order: { createdAt: -1 },
  });
}
