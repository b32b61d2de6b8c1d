import { z } from 'zod';
import { type Answer, type Call, drawing, forbidden, ok, open, Refusal, type Route, type User } from '../core';
import { cookieHolder, sessionCookie } from '../corporate/sessionCookie';
import { Text } from '../messages/content';
import { userWithPassword } from '../people/passwords';
import { addressOf, type ModuleName } from './addresses';
import { Reference } from './documentRoutes';
import { editableDocument, editableDocuments, KINDS, linkedDocument } from './documents';
import { closedPage, documentPage, type Link, modulePage, passwordPage } from './pages';

type Visit = Pick<Call, 'state' | 'headers' | 'origin'>;

const CLOUD = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 20">
  <path fill="#3b8fe0" d="M5.5 16a4.5 4.5 0 0 1-.8-8.9A5.5 5.5 0 0 1 15.4 8 4 4 0 0 1 15 16z"/></svg>`;

function forMember({ state, headers }: Visit, show: (me: User) => Answer): Answer {
  const me = cookieHolder(state, headers);
  return me ? show(me) : passwordPage();
}

function showDocument(visit: Visit & { query: z.infer<typeof Reference> }): Answer {
  const { id, uid } = visit.query;
  try {
    if (!id) return documentPage(linkedDocument(visit.state, uid), { isReadOnly: true });
    return forMember(visit, (me) => documentPage(editableDocument(visit.state, me, id), { isReadOnly: false }));
  } catch (error) {
    if (error instanceof Refusal) return closedPage(error.status);
    throw error;
  }
}

const linkTo = (visit: Visit, module: ModuleName): Link => [module, `${addressOf(visit, module)}/`];

const formRoutes = [
  open('POST /session', { body: z.object({ login: z.string(), password: z.string() }) }, ({ state, body }) => {
    const user = userWithPassword(state, body.login, body.password);
    if (!user) throw forbidden('Wrong login or password.');
    return { ...ok(), headers: sessionCookie(state, user) };
  }),

  open('POST /save/:id', { body: z.object({ text: Text }) }, ({ state, headers, params, body }) => {
    const me = cookieHolder(state, headers);
    if (!me) throw forbidden('You are not signed in.');
    state.store.run('UPDATE documents SET text = ? WHERE id = ?', body.text, editableDocument(state, me, params.id).id);
    return ok();
  }),
];

const ombra = [
  ...formRoutes,
  open('GET /', (visit) =>
    forMember(visit, (me) =>
      modulePage(
        'Ombra',
        `Documents of ${me.name}`,
        [
          ['About Ombra', '/about'],
          linkTo(visit, 'Pintel'),
          linkTo(visit, 'Cordo'),
          ['Help', 'https://larkfield.example/help'],
        ],
        editableDocuments(visit.state, me).map(({ id, name }) => [name, `/doc.html?id=${id}`]),
      ),
    ),
  ),
  open('GET /about', () =>
    modulePage('About Ombra', 'These pages stand in for an office suite. Every document is one plain text.', [
      ['Documents', '/'],
    ]),
  ),
  open('GET /doc.html', { query: Reference }, showDocument),
  open('GET /icon.svg', () => drawing(CLOUD)),
];

const pintel = [
  ...formRoutes,
  open('GET /', (visit) =>
    forMember(visit, (me) => {
      const schemes = editableDocuments(visit.state, me).filter(
        ({ mimeType }) => mimeType === KINDS.PINTEL_DOCUMENT.mimeType,
      );
      // Followed from here, a fragment of digits stays in this module. From anywhere else it opens a window.
      const entries = schemes.map(({ id, name }): Link => [name, `/scheme?id=${id}#12`]);
      return modulePage('Pintel', `Schemes of ${me.name}`, [linkTo(visit, 'Ombra')], entries);
    }),
  ),
  open('GET /scheme', { query: Reference }, showDocument),
];

const emptyModule = (name: string) => [
  open('GET /', (visit) => modulePage(name, 'Nothing here yet.', [linkTo(visit, 'Ombra')])),
];

/** The application tells modules apart by their origins alone. */
export const sites: Record<Exclude<ModuleName, 'Cordo'>, Route[]> = {
  Ombra: ombra,
  Pintel: pintel,
  Calendar: emptyModule('Calendar'),
  Mail: emptyModule('Mail'),
};
