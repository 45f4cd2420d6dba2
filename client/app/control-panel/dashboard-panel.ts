import { ChangeDetectionStrategy, Component } from '@angular/core';
import { Answer, answerOf } from '@app/data/answer-of';
import { MetricTile } from './metric-tile';

/** How many people and questions the platform has, and how its server is doing. */
@Component({
  selector: 'dashboard-panel',
  template: `
    <h1>Metrici</h1>
    @for (tile of tiles; track tile.name) {
      <metric-tile class="ui segment" [name]="tile.name" [answer]="tile.answer" [unit]="tile.unit ?? ''" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(max(14rem, 30%), 100%), 1fr));
      gap: 1rem;
    }
    h1 {
      grid-column: 1 / -1;
      margin: 0;
    }
    .segment {
      margin: 0;
    }
  `,
  imports: [MetricTile],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DashboardPanelComponent {
  protected readonly tiles: readonly { name: string; answer: Answer<number>; unit?: string }[] = [
    { name: 'Pacienți', answer: answerOf('getPatientCount') },
    { name: 'Doctori', answer: answerOf('getDoctorCount') },
    { name: 'Întrebări', answer: answerOf('getQuestionCount') },
    { name: 'Conexiuni Active', answer: answerOf('getActiveConnectionsCount') },
    { name: 'CPU', answer: answerOf('getCpuLoad'), unit: '%' },
    { name: 'Memorie', answer: answerOf('getMemoryLoad'), unit: 'MB' },
  ];
}
