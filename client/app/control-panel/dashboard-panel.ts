import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MetricTile } from './metric-tile';

/** How many people and questions the platform has, and how its server is doing. */
@Component({
  selector: 'dashboard-panel',
  template: `
    <h1 class="visually-hidden">Metrici</h1>
    <metric-tile class="ui segment" name="Pacienți" method="getPatientCount" />
    <metric-tile class="ui segment" name="Doctori" method="getDoctorCount" />
    <metric-tile class="ui segment" name="Întrebări" method="getQuestionCount" />
    <metric-tile class="ui segment" name="Conexiuni Active" method="getActiveConnectionsCount" />
    <metric-tile class="ui segment" name="CPU" method="getCpuLoad" unit="%" />
    <metric-tile class="ui segment" name="Memorie" method="getMemoryLoad" unit="MB" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(max(14rem, 30%), 1fr));
      gap: 1rem;
    }
    .segment {
      margin: 0;
    }
  `,
  imports: [MetricTile],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DashboardPanelComponent {}
