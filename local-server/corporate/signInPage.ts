/*
 * Builds the sign-in page as one HTML answer with its style inside, and with an alert after a
 * refused attempt. The field names must match those that the POST route reads.
 */
import type { Answer } from '../core';

const STYLE = `
  body { display: grid; place-items: center; min-height: 100vh; margin: 0; background: #eef1f6; color: #1d2433;
    font: 15px/1.4 system-ui, sans-serif }
  form { display: grid; gap: 16px; width: 320px; padding: 32px; border-radius: 12px; background: #fff;
    box-shadow: 0 8px 32px #1d243320 }
  h1, p { margin: 0 }
  h1 { font-size: 22px }
  p { color: #5b6477 }
  [role=alert] { color: #c22b2b }
  label { display: grid; gap: 4px }
  input, button { padding: 10px 12px; border: 1px solid #c3cad8; border-radius: 8px; background: #fff; font: inherit }
  button { cursor: pointer }
  button:first-of-type { border-color: #2457d6; background: #2457d6; color: #fff }`;

/** The form posts to the page's own address, so nothing of the request is written into the markup. */
export function signInPage({ isRefused }: { isRefused: boolean }): Answer {
  // Sign in has to stay the first button: the style colours it by position, and Enter in a field
  // presses the first submit button. Cancel skips validation, as the required fields may be empty,
  // and its name is sent only when it is the button pressed.
  return {
    status: 200,
    contentType: 'text/html; charset=utf-8',
    body: `<!doctype html>
<html lang="en">
<title>Corporate sign-in</title>
<style>${STYLE}</style>
<form method="post">
  <h1>Corporate sign-in</h1>
  <p>Use the login and password that the local server printed.</p>
  <label>Login <input name="login" autocomplete="off" required autofocus></label>
  <label>Password <input name="password" type="password" required></label>
  ${isRefused ? '<p role="alert">Wrong login or password.</p>' : ''}
  <button>Sign in</button>
  <button name="cancel" value="yes" formnovalidate>Cancel</button>
</form>`,
  };
}
