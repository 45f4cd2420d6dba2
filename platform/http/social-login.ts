/*
 * Plays the part of a social provider's sign-in page with a few test identities. A GET shows the
 * choices, and the POST from that page issues a code for the chosen identity. The code and the
 * caller's `state` then go back either in the fragment of a redirect or, without a `redirectUrl`,
 * as a message to the window that opened the popup. The identities are built anew from the data
 * for both requests, so only the button's label links the two.
 */
import type { SocialProvider } from '../../model/contract/accounts';
import type { User } from '../../model/records/user';
import type { SocialIdentity } from '../accounts/social-logins';
import type { Data } from '../data/data';
import { bodyOf, reply, RequestHandler } from './request-handler';
import { HTML, standInPage } from './stand-in-page';

const providers: Record<SocialProvider, string> = { facebook: 'Facebook', google: 'Google', apple: 'Apple' };

function testIdentities({ users }: Data): Map<string, SocialIdentity> {
  // Gives undefined if no user matches. The identity is still offered, but without an address.
  const addressOf = (matches: (user: User) => unknown) => users.findOne(matches)?.emails?.[0]?.address;
  let count = 1;
  // Finds the first number without an account: if ioana.1 and ioana.2 exist, the new person
  // becomes ioana.3 with the id "new-3".
  while (users.findOne(({ emails }) => emails?.[0]?.address === `ioana.${count}@example.org`)) count++;
  const name = { firstName: 'Ioana', lastName: 'Munteanu' };
  return new Map<string, SocialIdentity>(
    Object.entries({
      'Persoană nouă': { id: `new-${count}`, email: `ioana.${count}@example.org`, ...name },
      'Pacient cunoscut': {
        id: 'known',
        email: addressOf(({ patientProfile, services }) => patientProfile && !services?.password),
        ...name,
      },
      'Adresa unui doctor': { id: 'doctor', email: addressOf(({ doctorProfile }) => doctorProfile), ...name },
      'Persoană fără nume': { id: 'nameless', email: 'fara.nume@example.org' },
      'Persoană fără adresă de e-mail': { id: 'no-address', ...name },
    }),
  );
}

/** Simulates the sign-in pages of Google, Facebook and Apple. Redirects only to the platform's own origin. */
export const socialLogin: RequestHandler = async ({ platform, request, response, url }) => {
  const [, provider] = /^\/social-login\/(\w+)$/.exec(url.pathname) ?? [];
  if (!provider) return false;
  const state = url.searchParams.get('state') ?? '';
  const { origin } = new URL(platform.services.rootUrl);
  const redirectUrl = url.searchParams.get('redirectUrl');
  // A relative `redirectUrl` is resolved against the platform's origin, while an absolute one
  // keeps its own and is refused below if that differs.
  const client = new URL(redirectUrl ?? '/', origin);
  // `closingPage` writes the state into a script, so only letters, digits, "_" and "-" are
  // accepted. An empty state is refused too.
  if (!isProvider(provider) || !/^[\w-]+$/.test(state) || client.origin !== origin) {
    return reply(response, 'text/plain', 'Bad request', 400);
  }
  response.setHeader('cache-control', 'no-store');
  // The address of this page contains the state, which a referrer header could pass on.
  response.setHeader('referrer-policy', 'no-referrer');

  const identities = testIdentities(platform.data);
  if (request.method !== 'POST') return reply(response, HTML, choicePage(provider, identities));

  const form = new URLSearchParams(String(await bodyOf(request)));
  // The button for closing the window posts an empty value, which finds no identity and so leaves
  // `answer` undefined.
  const identity = identities.get(form.get('identity') ?? '');
  const answer = identity && {
    code: platform.services.socialLogins.issueCode(provider, identity, state),
    state,
  };
  if (!redirectUrl) return reply(response, HTML, closingPage(origin, answer));
  // Without the parameter `code`, the client knows that the user has cancelled the social login.
  client.hash = String(new URLSearchParams(answer ?? { state }));
  // The result is in the fragment, which browsers don't send to the server.
  response.setHeader('location', client.href);
  // Status 303 makes the browser load the next page with GET instead of repeating the POST.
  return reply(response, 'text/plain', '', 303);
};

/**
 * Checks own properties only, so that an inherited name such as "constructor" doesn't count as a
 * provider.
 */
const isProvider = (name: string): name is SocialProvider => Object.hasOwn(providers, name);

const choicePage = (provider: SocialProvider, identities: Map<string, SocialIdentity>): string => {
  const people = [...identities].map(([label, { email = '' }]) => ({ value: label, label, note: email }));
  const choices = [...people, { value: '', label: 'Închide fereastra' }];
  return standInPage(
    `${providers[provider]}: identități de test`,
    'Cu cine te conectezi?',
    'identity',
    choices,
  );
};

/** Returns the page that sends the result to the client and closes the popup. A missing result means "cancelled". */
const closingPage = (origin: string, answer?: object): string => `<!doctype html>
<script>
  ${answer ? `opener?.postMessage(${JSON.stringify(answer)}, ${JSON.stringify(origin)});` : ''}
  close();
</script>`;
