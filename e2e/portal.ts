import { chromium } from 'playwright-core';
import type { Browser, Locator, Page } from 'playwright-core';
import { startStandin } from '../standin/server';
import { findBrowser } from '../tools/find-browser.js';

const sizes = {
  phone: { width: 390, height: 844 },
  tablet: { width: 1024, height: 768 },
};

let browser: Promise<Browser> | undefined;

function launchBrowser(): Promise<Browser> {
  return (browser ??= chromium.launch({
    executablePath: findBrowser(),
    args: ['--disable-gpu', '--disable-background-networking', '--disable-component-update', '--disable-sync'],
  }));
}

export async function closeBrowser(): Promise<void> {
  await (await browser)?.close();
  browser = undefined;
}

export interface Portal {
  page: Page;
  /** The stand-in's address. */
  url: string;
  /** What the browser's console said that it should not have; expected failures are told to `open`. */
  errors: string[];
  /** The page that is on screen, if it is one of this element; those below it stay in the document. */
  shown(element?: string): Locator;
  /** What the stand-in was asked, the latest last. */
  log(): Promise<{ path: string; body: Record<string, unknown> }[]>;
  /** Tells the stand-in to fail or delay; see its README. */
  fault(fault: object): Promise<void>;
  close(): Promise<void>;
}

interface PortalOptions {
  size?: keyof typeof sizes;
  /** Another than the demo user. */
  user?: { name: string; password: string };
  /** Leaves the browser at the login page. */
  signIn?: boolean;
  /** Console errors that the test provokes, such as a failed request. */
  expected?: RegExp;
}

/** A fresh organisation and a browser of its own, signed in and at the first screen. */
export async function openPortal({
  size = 'phone',
  user,
  signIn = true,
  expected,
}: PortalOptions = {}): Promise<Portal> {
  const standin = await startStandin({ port: 0 });
  const context = await (
    await launchBrowser()
  ).newContext({
    viewport: sizes[size],
    hasTouch: true,
    isMobile: size === 'phone',
    deviceScaleFactor: 1,
  });
  const page = await context.newPage();
  page.setDefaultTimeout(20_000);
  const errors: string[] = [];
  const note = (text: string) => expected?.test(text) || errors.push(text);
  page.on('console', (message) => message.type() === 'error' && note(`${message.text()} ${message.location().url}`));
  page.on('pageerror', (error) => note(String(error)));
  await page.goto(standin.url);
  const logIn = page.getByRole('button', { name: 'Log In' });
  await logIn.waitFor(); // the first start has its settings, and leads nowhere else any more
  if (signIn) {
    if (user) {
      await page.getByLabel(/user ?name|e-?mail/i).fill(user.name);
      await page.getByLabel(/password/i).fill(user.password);
    }
    await logIn.click();
    await page.locator('page-tabs, ion-alert').first().waitFor();
  }
  return {
    page,
    url: standin.url,
    errors,
    shown: (element = '.ion-page') => page.locator(`${element}:not(.ion-page-hidden, .ion-page-invisible)`).last(),
    log: async () => (await fetch(`${standin.url}/standin/log`)).json(),
    fault: async (fault) => {
      await fetch(`${standin.url}/standin/faults`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(fault),
      });
    },
    close: async () => {
      await context.close();
      await standin.close();
    },
  };
}
