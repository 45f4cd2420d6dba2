/*
 * Draws the frame of the control panel: a menu of sections and the outlet for the open one, both
 * only for administrators. The `sections` list feeds the menu, the highlighting of the current
 * entry and the redirect to the profile page. The constructor sets up two conditions for leaving:
 * a known role other than administrator leads to logout and the login page, and a missing
 * `adminProfile` leads to `/profile` from the sections that need one.
 */
import { ChangeDetectionStrategy, Component, inject, ViewEncapsulation } from '@angular/core';
import { Router, RouterLink, RouterOutlet } from '@angular/router';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { MenuEntryComponent } from '@app/kit/menu-entry';
import { Accounts } from '@app/data/accounts';
import { currentPath } from '@app/services/current-path';
import { navigateWhen } from '@app/services/navigate-when';

interface Section {
  /**
   * Relative to `/control-panel/`. The link, the highlighting and the redirect all build on it.
   */
  path: string;
  name: string;
  icon: string;
  /** Defaults to the section's name. */
  tooltip?: string;
  /**
   * Such an entry gets neither a label on mobile nor a tooltip on wider screens.
   */
  isIconOnly?: boolean;
  /** True if administrators without an `adminProfile` are redirected to their profile page. */
  needsProfile?: boolean;
}

/**
 * An entry's name appears as a label on mobile and as a tooltip elsewhere. The section 'Coduri' is
 * labelled 'Coduri' on mobile, but its tooltip reads 'Cadouri'.
 */
@Component({
  selector: 'control-panel',
  template: `
    @if (isAdmin) {
      <div class="ui container">
        <nav class="ui segment" aria-label="Panou de control">
          @for (section of sections; track section.path) {
            <a
              [menuEntry]="section.name"
              [icon]="section.icon"
              [hasLabel]="isMobile() && !section.isIconOnly"
              title=""
              [attr.data-tooltip]="
                isMobile() || section.isIconOnly ? null : (section.tooltip ?? section.name)
              "
              [isCurrent]="path() === '/control-panel/' + section.path"
              [routerLink]="section.path"
            ></a>
          }
        </nav>
        <router-outlet />
      </div>
    }
  `,
  styleUrl: './control-panel.css',
  // The styles must reach the tables in child components.
  encapsulation: ViewEncapsulation.None,
  imports: [RouterLink, RouterOutlet, MenuEntryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class ControlPanelComponent {
  protected readonly isMobile = inject(BreakpointService).isMobile;
  protected readonly path = currentPath();
  private readonly accounts = inject(Accounts);
  /** Read only once, because the role changes while the administrator impersonates a user. */
  protected readonly isAdmin = this.accounts.role() === 'admin';
  /**
   * The order here is the order in the menu.
   */
  protected readonly sections: readonly Section[] = [
    { path: 'tasks', name: 'Todo', icon: 'check square outline', needsProfile: true },
    { path: 'questions', name: 'Întrebări', icon: 'comment' },
    { path: 'users', name: 'Utilizatori', icon: 'users' },
    { path: 'features', name: 'Features', icon: 'flag' },
    { path: 'invoices', name: 'Facturi', icon: 'folder open' },
    { path: 'discount-codes', name: 'Coduri', icon: 'gift', tooltip: 'Cadouri' },
    { path: 'news', name: 'Noutăți', icon: 'newspaper outline', needsProfile: true },
    { path: 'scheduled-events', name: 'Evenimente', icon: 'clock outline' },
    { path: 'dashboard', name: 'Metrici', icon: 'dashboard' },
    { path: 'medical-tests', name: 'Analize', icon: 'flask' },
    { path: 'dynamic-questions', name: 'Întrebări dinamice', icon: 'bolt', needsProfile: true },
    { path: 'video-meetings', name: 'Video', icon: 'video', isIconOnly: true, needsProfile: true },
  ];

  constructor() {
    const router = inject(Router);
    // Reads the role anew, unlike `isAdmin`. An empty role doesn't count, so nobody is logged out
    // before the role is known. Impersonation is excluded because the role is then that of the
    // impersonated user.
    navigateWhen(
      () => !this.accounts.isImpersonating() && this.accounts.role() && this.accounts.role() !== 'admin',
      () => {
        this.accounts.logout();
        void router.navigate(['/login']);
      },
    );
    const { user } = this.accounts;
    // The whole path must match, so a longer path below a section doesn't count as that section.
    const isOpen = ({ path }: Section) => this.path() === `/control-panel/${path}`;
    // Waits for the user record, because before it is loaded nothing can be said about
    // `adminProfile`. Without a profile, `/control-panel/tasks` leads to the redirect, while
    // `/control-panel/users` stays open.
    navigateWhen(
      () => this.isAdmin && user() && !user()!.adminProfile && this.sections.find(isOpen)?.needsProfile,
      () => router.navigateByUrl('/profile'),
    );
  }
}
