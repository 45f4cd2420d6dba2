/*
 * Shows a grid of metric tiles, each with one figure from the server. Every tile gets a resource
 * of its own when the component is created, so the figures are requested separately.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { methodResource } from '@app/data/method-resource';
import { MetricTile } from './metric-tile';

@Component({
  selector: 'dashboard-panel',
  template: `
    <h1>Metrici</h1>
    @for (tile of tiles; track tile.name) {
      <metric-tile class="ui segment" [name]="tile.name" [result]="tile.result" [unit]="tile.unit" />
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
  /**
   * `as const` keeps the method names as literal types. The empty unit stands before the spread,
   * so a tile's own unit wins: 'CPU' keeps '%', while 'Doctori' gets an empty one.
   */
  protected readonly tiles = (
    [
      { name: 'Pacienți', figure: 'getPatientCount' },
      { name: 'Doctori', figure: 'getDoctorCount' },
      { name: 'Întrebări', figure: 'getQuestionCount' },
      { name: 'Conexiuni Active', figure: 'getActiveConnectionsCount' },
      { name: 'CPU', figure: 'getCpuLoad', unit: '%' },
      { name: 'Memorie', figure: 'getMemoryLoad', unit: 'MB' },
    ] as const
  ).map((tile) => ({
    unit: '',
    ...tile,
    result: methodResource(tile.figure),
  }));
}
