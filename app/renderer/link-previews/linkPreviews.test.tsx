/*
 * Tests link previews from the reading of a server answer to the finished card. The first two
 * tests call the functions directly with made-up answers; the others sign in to a test server and
 * look at the requests it recorded, to check order, sharing and the limit on simultaneous
 * questions.
 */
import { expect, test } from 'vitest';
import { privateV2ApiClient } from '../connection/http';
import { getMetadataFromUrls, parseMarkup } from '../core/helpers';
import { stageWithServerEachTest } from '../testing';
import { linkCardTemplate, MessageFragmentMetaData } from '.';
import { askAbout } from './linkPreviewQueries';
import { transformLinkPreviewDto } from './transformLinkPreviewDto';

const stage = stageWithServerEachTest();

test('reads what a page says of itself', async () => {
  const link = 'https://a.example/';
  const page = { success: true, ogTitle: 'Title', ogUrl: 'https://a.example/news' };
  // In turn: a relative image is joined to `ogUrl`; an empty `ogImage` list still wins over the
  // Twitter image; a player card outweighs the type "article"; a photo is recognised by its
  // address though the page gave nothing. The last three give no preview.
  const cases = [
    [{ ...page, ogImage: { url: '/1.png' } }, link, { image: 'https://a.example/news/1.png', hasMainData: true }],
    [{ ...page, ogImage: [], twitterImage: { url: link } }, link, { image: undefined, hasMainData: false }],
    [{ ...page, ogType: 'article', twitterCard: 'player' }, link, { type: 'video' }],
    [{ success: false }, `${link}1.png?size=2`, { type: 'photo', image: `${link}1.png?size=2` }],
    [{ success: false }, `${link}1.PNG`, null],
    [{ success: false }, 'javascript:alert(1)//png', null],
    [null, `${link}1.png`, null],
  ] as const;
  for (const [answer, address, preview] of cases) {
    const read = await transformLinkPreviewDto(Promise.resolve(answer as never), address);
    // The result is wrapped in an object because it may be null, which `toMatchObject` doesn't
    // accept by itself.
    expect({ read }).toMatchObject({ read: preview });
  }
});

test('the card of a page that calls itself another site names its own', () => {
  const page = { urls: [], type: 'other', image: null, previewUrl: 'https://a.example/' } as const;
  const texts = { title: 'https://b.example/login', description: 'Not b.example', siteName: 'b.com' };
  const lines = parseMarkup(linkCardTemplate({ ...page, ...texts })).querySelectorAll('.link-card__info > *');
  // Title and site name point to another site and give way to the page's own address, while the
  // description stays.
  expect([...lines].map((line) => line.textContent)).toEqual([
    'https://a.example/',
    'Not b.example',
    'https://a.example/',
  ]);
});

test('the third link gives the card, and history and list ask about each link once between them', async () => {
  await stage.signIn();
  await stage.server.knobs.answerWith({ path: '/link-preview/', status: 500 });
  // The second address has an escaped percent sign, "&" and "#", which would arrive changed if it
  // were encoded once too often or too seldom.
  const links = ['https://example.com/down', 'https://example.com/?q=100%25&a#b', 'https://example.com/fair/badges'];
  stage.render(<MessageFragmentMetaData metadataUrls={links} />);

  expect(await new Promise((resolve) => getMetadataFromUrls(links, resolve))).toMatchObject({ previewUrl: links[2] });
  await expect.poll(() => stage.page.querySelector('.link-card__title')?.textContent).toBe('Badges for exhibitors');
  const asked = (await stage.server.requests('/link-preview/')).filter(({ method }) => method === 'GET');
  // Comparing the whole list proves the order and also that no link was asked about twice.
  expect(asked.map(({ search }) => new URLSearchParams(search).get('previewUrl'))).toEqual(links);
  expect(asked[0]?.headers['application-token']).toMatch(/^[\da-f-]{36}$/);
});

test('pages that do not answer leave the server within reach, and all get their turn', async () => {
  const { knobs, roomId } = stage.server;
  await stage.signIn();
  await knobs.hold('/link-preview/');
  const answers: unknown[] = [];
  // Eight questions are more than the three let through at once, so five have to wait.
  const asking = [...'abcdefgh'].map(async (name) => answers.push(await askAbout(`https://example.com/${name}`)));
  await expect.poll(async () => (await stage.server.requests('/link-preview/')).length).toBeGreaterThan(2);

  // An ordinary request must get through while the previews are held; if they took up every
  // connection, the test would stop here.
  await privateV2ApiClient.get(`message/list/pinned/3-${roomId}`);
  expect(answers).toEqual([]);
  await knobs.release();
  await Promise.all(asking);
  expect(answers).toMatchObject(Array(8).fill({ success: false }));
});
