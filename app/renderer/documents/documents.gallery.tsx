/*
 * Shows the documents' interface in chosen states with no server behind it. The states return
 * elements to render, while the scenes drive the real dialogs through the public functions of the
 * documents folder. Scenes first replace the request function of the shared client with canned
 * answers, and a request without an answer holds its scene in the waiting state. The strip gets
 * its data from the query cache instead.
 */
import $ from 'jquery';
import type { GalleryPage } from '../../ui/GalleryPage';
import { queryClient } from '../connection/query';
import { type RequestRecord, webApiHolder } from '../connection/rest';
import { loginUserManager } from '../connection/session';
import { systemFeatureQueries } from '../connection/system';
import { ChatModel } from '../records/chats';
import { groupEntry } from '../records/chats/chats.fixture';
import { MessageModel } from '../records/messages';
import { DOCUMENT, withFile } from '../records/messages/messages.fixture';
import {
  convertToDocument,
  createDocument,
  NerloFileTypeIcon,
  openNerloDocument,
  SuperAppTab,
  superAppStore,
  uploadDocumentFromOmbra,
} from '.';
import { suiteSettingsWith } from './documents.fixture';
import { documentSettingsQueries } from './settings/documentSettingsQueries';

const chat = new ChatModel(groupEntry('Spring release'));
/**
 * The empty type at the end shows the icon for a file whose type isn't known.
 */
const MIME_TYPES = ['text/plain', 'text/csv', 'application/vnd.oasis.opendocument.presentation', 'application/pdf', ''];
/**
 * 'Cordo' stands first because the strip's data goes straight into the cache, past the function
 * that would move it there. 'Unknown' has no entry among the service icons and so shows the
 * fallback.
 */
const MODULES = ['Cordo', 'Ombra', 'Pintel', 'Mail', 'Calendar', 'Tasks', 'People', 'Pages', 'Forms', 'Unknown'];

// Runs when the module loads, so a user is signed in before a state or scene is built.
loginUserManager.setUser({ _id: 'anna', type: 1 });

/** The gallery has no server: a request gets the answer given for its path, or waits for ever. */
function answer(answers: Record<string, { status: number; responseText?: string; data?: object }>): void {
  // The client is shared, so each call replaces the answers of the scene before.
  const client = webApiHolder.requireClient();
  client.request = (({ url, success, error }: RequestRecord) => {
    // The first path, in the object's order, that occurs anywhere in the address wins.
    const given = Object.entries(answers).find(([path]) => url.includes(path))?.[1];
    // The microtask lets `request` return before a callback runs, as with a real request. Any
    // status but 200 goes to `error`.
    queueMicrotask(() => given && (given.status === 200 ? success?.(given, '', { url, status: 200 }) : error?.(given)));
    // This promise doesn't settle, so results come through the callbacks alone.
    return new Promise(() => {});
  }) as unknown as typeof client.request;
}

/**
 * Returns a scene that opens the dialog for a new spreadsheet and, if a name is given, fills it in
 * and submits it.
 */
const creating = (name: string, answers: Parameters<typeof answer>[0], conferenceId?: string) => async () => {
  // By default 404 on '/exists' means that the name is free. The spread comes last so that a scene
  // can override it, as 'name-taken' does with 200.
  answer({ '/exists': { status: 404 }, ...answers });
  await createDocument('SPREADSHEET_DOCUMENT', chat, conferenceId);
  // With an empty name the scene stops at the untouched dialog.
  if (!name) return;
  $('.js-field').val(name);
  $('.js-submit-btn').trigger('click');
  // Gives the answers a frame to arrive and be drawn. The next click then unfolds the details if
  // they are visible, and otherwise matches nothing.
  await new Promise(requestAnimationFrame);
  $('.js-more-info:visible').trigger('click');
};
/**
 * Scenes that leave this out and give no other answer for '/create' stay at the step that waits
 * for the server.
 */
const created = { '/create': { status: 200, data: DOCUMENT } };

export default {
  states: {
    sheets: () => MIME_TYPES.map((mimeType) => <NerloFileTypeIcon key={mimeType} mimeType={mimeType} />),
    // The cache is filled before the strip is rendered, under the same keys that its queries use,
    // so the first render already finds the features and the modules.
    strip() {
      const features = { isDocumentsEnabled: true, isTelephonyEnabled: false };
      queryClient.setQueryData(systemFeatureQueries.featuresQuery().queryKey, features);
      queryClient.setQueryData([documentSettingsQueries.baseKey], suiteSettingsWith(MODULES.map((Name) => ({ Name }))));
      // Chosen by a timer after mounting, so that the strip is already in place when the service
      // changes. `void` keeps the timer's id from becoming the ref callback's return value.
      const showOmbra = () => superAppStore.getState().setActiveService({ name: 'Ombra', url: '' });
      return (
        <div style={{ height: 540 }} ref={() => void setTimeout(showOmbra, 50)}>
          <SuperAppTab />
        </div>
      );
    },
  },
  scenes: {
    name: creating('', {}),
    'name-taken': creating('Plan', { '/exists': { status: 200 } }),
    working: creating('Everything that we mean to do before the spring, and who '.repeat(2), {}),
    created: creating('Plan', created),
    'opening-in-a-call': creating('Plan', created, 'call'),
    failed: creating('Plan', { '/create': { status: 500, responseText: '<h1>The document server is away</h1>' } }),
    // With no answers at all, the conversion stays in progress for as long as the scene is shown.
    converting() {
      answer({});
      return convertToDocument(new MessageModel(withFile('text/csv')), chat);
    },
    opening() {
      answer({});
      openNerloDocument(DOCUMENT);
    },
    'picker-loading'() {
      answer({});
      return uploadDocumentFromOmbra();
    },
    picker() {
      // The index serves as the id. The page has no `last` field, which
      // DocumentDirectoryCollection takes to mean that nothing follows.
      const content = ['Budget.xlsx', 'The first week.pptx', 'Welcome.docx'].map((name, id) => ({ id, name }));
      answer({ '/directory': { status: 200, data: { content } } });
      return uploadDocumentFromOmbra();
    },
  },
} satisfies GalleryPage;
