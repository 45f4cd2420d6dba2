import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { methodResource } from '@app/data/method-resource';
import { liveTime } from '@app/data/clock';
import { isPageVisible, pageReturns } from '@app/data/page-visibility';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { BusyDirective } from '@app/kit/busy';
import { IconButton } from '@app/kit/icon-button';
import { LoadFailure } from '@app/kit/load-failure';
import { infiniteList } from '@app/kit/infinite-list';
import { NearEndDirective } from '@app/kit/near-end';
import { navigateWhen } from '@app/services/navigate-when';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { MINUTE } from '@model/tables/durations';
import { filter, interval } from 'rxjs';
import { feedbackDecisions } from '../shared/feedback-decisions';
import { RowLabels } from '../shared/row-labels';
import { taskViews } from './task-rows';

@Component({
  selector: 'tasks',
  templateUrl: './tasks.html',
  styleUrl: './tasks.css',
  imports: [
    IconButton,
    BusyDirective,
    DoctorPortrait,
    NearEndDirective,
    KvTooltipDirective,
    LoadFailure,
    RouterLink,
    RowLabels,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class TasksComponent {
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly query = toSignal(this.route.queryParamMap, { requireSync: true });
  private readonly now = liveTime();

  /** Changes with each click on this page's menu entry, so that the tasks are reloaded. */
  private readonly visits = linkedSignal<boolean, number>({
    source: () => this.query().has('type'),
    computation: (isNamed, before) => (before?.value ?? 0) + (isNamed ? 0 : 1),
  });
  private readonly beat = toSignal(interval(5 * MINUTE).pipe(filter(isPageVisible)));
  private readonly reloads = computed(() => [this.visits(), pageReturns(), this.beat()]);
  protected readonly tasks = methodResource('tasks', () => [], { reloadOn: this.reloads });
  private readonly positiveFeedbacks = methodResource('getPositiveFeedbacks', () => [], {
    reloadOn: this.reloads,
  });
  private readonly askAgain = () => this.positiveFeedbacks.reload();
  protected readonly decisions = feedbackDecisions({ onApproved: this.askAgain, onIgnored: this.askAgain });

  protected readonly type = computed(() => this.query().get('type') || Object.keys(taskViews)[0]!);
  protected readonly views = computed(() => {
    const tasks = this.tasks.value();
    if (!tasks) return undefined;
    const testimonials = this.positiveFeedbacks.value() ?? [];
    return Object.entries(taskViews).map(([type, { rows, ...view }]) => ({
      ...view,
      type,
      rows: rows(tasks, testimonials, this.now()),
    }));
  });
  protected readonly shown = computed(() => this.views()?.find(({ type }) => type === this.type()));
  protected readonly list = infiniteList(() => this.shown()?.rows ?? [], { atOnce: 15 });
  protected readonly rows = computed(() => this.list.drawn().map((row) => row()));

  constructor() {
    // Redirect to a URL with the parameter `type` and no other parameters.
    navigateWhen(
      () => this.query().keys.join() !== 'type' && this.type(),
      (type) => this.setTaskType(type, true),
    );
  }

  protected setTaskType(type: string, replaceUrl = false): void {
    void this.router.navigate([], { relativeTo: this.route, queryParams: { type }, replaceUrl });
  }
}
