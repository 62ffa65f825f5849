import { escapeHtml } from './html';
import { DEMO_USER, PASSWORD } from './seed/people';

/** The community's login page; the demo user is filled in until someone typed another name. */
export function loginPage({ username = DEMO_USER, error = '' } = {}): string {
  return page(
    'Log In',
    `<form method="post">
      <h1>Welcome back</h1>
      <p class="lead">Log in to order, check stock and follow your jobs.</p>
      ${error && `<p class="error" role="alert">${escapeHtml(error)}</p>`}
      <label for="username">Username</label>
      <input id="username" name="username" type="email" value="${escapeHtml(username)}" autocomplete="username" autocapitalize="none" spellcheck="false" required>
      <label for="password">Password</label>
      <input id="password" name="password" type="password" value="${error ? '' : PASSWORD}" autocomplete="current-password" required>
      <button type="submit">Log In</button>
    </form>
    <p class="help">Trouble logging in? Call the counter at <a href="tel:+16145550140">(614) 555-0140</a>.</p>`,
  );
}

export function messagePage(message: string): string {
  return page('Tarnwick Electric Supply', `<form><p class="lead">${escapeHtml(message)}</p></form>`);
}

function page(title: string, content: string): string {
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<meta name="theme-color" content="#0b3d75">
<title>${title}</title>
<link rel="icon" href="data:,">
<style>
  * { box-sizing: border-box; }
  body {
    margin: 0; min-height: 100dvh; display: flex; flex-direction: column; align-items: center;
    padding: calc(env(safe-area-inset-top) + clamp(28px, 9vh, 96px)) 20px 32px;
    font: 16px/1.5 system-ui, -apple-system, "Segoe UI", Roboto, sans-serif; color: #16202c;
    background: linear-gradient(#0b3d75, #0b5cad 300px, #eef2f7 300px);
  }
  header { display: flex; align-items: center; gap: 12px; color: #fff; margin-bottom: 28px; }
  header svg { width: 48px; height: 48px; }
  header b { display: block; font-size: 24px; line-height: 1.1; letter-spacing: .01em; }
  header span { font-size: 13px; letter-spacing: .14em; text-transform: uppercase; opacity: .85; }
  main { width: 100%; max-width: 400px; }
  form { background: #fff; border-radius: 16px; padding: 28px 24px; box-shadow: 0 10px 32px rgb(11 45 85 / .18); }
  h1 { font-size: 24px; line-height: 1.2; margin: 0 0 4px; }
  .lead { margin: 0 0 20px; color: #51606f; }
  .lead:last-child { margin: 0; color: inherit; }
  label { display: block; font-size: 14px; font-weight: 600; margin: 16px 0 6px; }
  input {
    width: 100%; height: 52px; padding: 0 14px; font: inherit; color: inherit;
    background: #fff; border: 1.5px solid #b9c4d0; border-radius: 10px;
  }
  input:focus { outline: 3px solid rgb(11 92 173 / .25); border-color: #0b5cad; }
  button {
    width: 100%; height: 56px; margin-top: 28px; border: 0; border-radius: 10px; cursor: pointer;
    font: inherit; font-size: 17px; font-weight: 600; color: #fff; background: #0b5cad;
  }
  button:active { background: #084a8c; }
  button:focus-visible { outline: 3px solid #f5a800; outline-offset: 2px; }
  .error { margin: 0; padding: 12px 14px; border-radius: 10px; background: #fdecea; color: #99201a; font-weight: 600; }
  .help { text-align: center; font-size: 14px; color: #51606f; }
  .help a { color: #0b5cad; font-weight: 600; white-space: nowrap; }
</style>
</head>
<body>
<header>
  <svg viewBox="0 0 48 48" aria-hidden="true"><rect width="48" height="48" rx="12" fill="#fff"/><path d="M27.5 6 12 27h10l-3.500 15L36 20H25z" fill="#f5a800"/></svg>
  <div><b>Tarnwick</b><span>Electric Supply</span></div>
</header>
<main>${content}</main>
</body>
</html>`;
}
