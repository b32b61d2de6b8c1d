import type { Answer } from '../core';
import type { SuiteDocument } from './documents';

const STYLE = `
  body { max-width: 720px; margin: 0 auto; padding: 32px 24px; background: #f6f7fa; color: #1d2433;
    font: 15px/1.5 system-ui, sans-serif; overflow-wrap: anywhere }
  h1 { margin: 0 0 12px; font-size: 22px }
  nav { display: flex; flex-wrap: wrap; gap: 4px 20px; margin-bottom: 20px }
  a { color: #2457d6; text-decoration: none }
  ul { margin: 20px 0; padding: 0; list-style: none }
  li { padding: 10px 0; border-top: 1px solid #dde1ea }
  form, label { display: grid; gap: 4px }
  form { gap: 16px }
  input, textarea, button { padding: 10px 12px; border: 1px solid #c3cad8; border-radius: 8px; font: inherit }
  textarea { height: 50vh; resize: vertical }
  button { justify-self: start; padding-inline: 28px; border-color: #2457d6; background: #2457d6; color: #fff; cursor: pointer }
  p, output { color: #5b6477 }`;

/** The application cancels every form post of a view, so forms travel by `fetch`. */
const FORM_SCRIPT = `
  const form = document.querySelector('form');
  const outcome = form.querySelector('output');
  form.oninput = () => (outcome.value = '');
  form.onsubmit = async (event) => {
    event.preventDefault();
    const body = JSON.stringify(Object.fromEntries(new FormData(form)));
    const answer = await fetch(form.action, { method: 'POST', body }).catch(() => undefined);
    if (!answer?.ok) outcome.value = answer ? (await answer.json()).message : 'The server is away.';
    else if (form.dataset.done) outcome.value = form.dataset.done;
    else location.reload();
  };`;

export type Link = [text: string, address: string];

const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
const anchor = ([text, address]: Link) => `<a href="${escaped(address)}">${escaped(text)}</a>`;

function page(title: string, content: string, status = 200): Answer {
  const script = content.includes('<form') ? `<script>{${FORM_SCRIPT}}</script>` : '';
  const head = `<!doctype html><html lang="en"><title>${escaped(title)}</title><style>${STYLE}</style>`;
  return {
    status,
    contentType: 'text/html; charset=utf-8',
    body: `${head}<h1>${escaped(title)}</h1>${content}${script}`,
  };
}

/** Its field shows that the page stays alive while another module is in front. */
export function modulePage(title: string, about: string, links: Link[], entries: Link[] = []): Answer {
  return page(
    title,
    `<nav>${links.map(anchor).join('')}</nav><p>${escaped(about)}</p>
    <label>A note to yourself <input autocomplete="off"></label>
    <ul>${entries.map((entry) => `<li>${anchor(entry)}`).join('')}</ul>`,
  );
}

export function documentPage({ id, name, text }: SuiteDocument, { isReadOnly }: { isReadOnly: boolean }): Answer {
  // The parser drops a line break that follows the tag.
  const area = `<textarea name="text" aria-label="Text"${isReadOnly ? ' readonly' : ''}>\n${escaped(text)}</textarea>`;
  if (isReadOnly) return page(name, `<p>Read only</p><label>${area}</label>`);
  return page(
    name,
    `<form action="/save/${id}" data-done="Saved">${area}<button>Save</button><output></output></form>`,
  );
}

export function passwordPage(): Answer {
  return page(
    'Sign in to the suite',
    `<p>Use the login and password that the local server printed.</p>
    <form action="/session">
      <label>Login <input name="login" autocomplete="off" required autofocus></label>
      <label>Password <input name="password" type="password" required></label>
      <button>Sign in</button><output></output>
    </form>`,
  );
}

export function closedPage(status: number): Answer {
  return page(
    'This document is not open to you',
    '<p>It was deleted, or it belongs to a chat that you are not in.</p>',
    status,
  );
}
