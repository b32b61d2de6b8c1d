/*
 * Serves one HTML page from a local web server and hands the application its address as that of a
 * service. The caller gets the server's own fields, a list of requests that keeps growing while
 * the test runs, and a way to make a service the active one. Answers depend on method, path and
 * cookie: the page sets the login that its download of figures needs.
 */
import { suiteSettings } from '../../app/main/testing/suiteSettings';
import { answerWith, startWebServer } from '../../app/runtime/testing/webServer';
import type { RunningApp } from './RunningApp';

export const MODULE_COLOR = '#dff0d8';

const MODULE_PAGE = `<!doctype html><title>Files</title>
  <body style="margin: 0; padding: 24px; background: ${MODULE_COLOR}; font: 16px sans-serif">
  <input autofocus style="display: block; height: 30px">
  <p><a href="/shared">Shared files</a> <a href="/doc.html?id=1" target="_blank">Report</a>
  <iframe srcdoc="<input>"></iframe>
  <a href="/figures">Figures</a> <a href="/figures" download>Save figures</a>
  <a href="" download="notes.txt" onclick="this.href = window.URL.createObjectURL(new Blob(['Notes']))">Notes</a>
  <a href="data:text/csv,Anna;5" download="hours.csv">Hours</a>
  <form method="post" action="/export"><input type="hidden" name="year" value="2026">
  <button>Export</button> <button type="button" onclick="form.target = '_blank'; form.submit()">Export again</button>
  </form>`;

/** The suite's module "Ombra" on the loopback address. It stands in for the strip of services, too. */
export async function startSampleSuite(app: RunningApp) {
  const requests: string[] = [];
  const site = await startWebServer((request, response) => {
    const { method, url = '' } = request;
    // A GET is noted as its bare path, anything else with its method in front, as in `POST
    // /export`. Browsers ask for the icon unbidden, so it would disturb comparisons.
    if (url !== '/favicon.ico') requests.push(method === 'GET' ? url : `${method} ${url}`);
    if (method === 'POST') {
      response.setHeader('Content-Disposition', 'attachment; filename="export.txt"');
      // Echoes the form's body, so the saved file holds `year=2026`.
      request.pipe(response);
    } else if (url === '/figures' && request.headers.cookie === 'login=anna') {
      // Without exactly this cookie the same link falls through to the page below.
      response.setHeader('Content-Disposition', 'attachment; filename="figures.pdf"').end('Figures');
    } else {
      response.setHeader('Set-Cookie', 'login=anna; HttpOnly');
      response.setHeader('Content-Security-Policy', "connect-src 'self'");
      answerWith(MODULE_PAGE)(request, response);
    }
  });
  await app.inHost(
    ({ container, TYPES }, settings) => {
      const caller = container.get(TYPES.DocumentSettingsCaller);
      caller.onRequest(() => caller.submit(settings));
    },
    suiteSettings({ Ombra: site.url, Pintel: 'http://127.0.0.1:1' }),
  );
  return {
    ...site,
    requests,
    choose: (name: string) =>
      app.inHost(
        ({ container, TYPES }, name) =>
          container.get(TYPES.SuperAppStoreProxyMediator).handleSetActiveService({ name, url: '' }),
        name,
      ),
  };
}
