import { captchaOf, openPhonePage, solveCaptcha } from './browser';
import type { Running } from './used_app';

/** The pause before the same button is tapped again. The app ignores a second tap within 800 ms. */
const DOUBLE_TAP_MS = 900;

export type AppUser = Awaited<ReturnType<typeof openAppAsUser>>;

/**
 * Opens the app in a page of a phone's size, and returns functions for the actions of a user. All fingerprint prompts
 * are accepted.
 */
export async function openAppAsUser({ app, browser }: Running) {
  const page = await openPhonePage(browser);
  /** The console messages, errors and addresses of the page. */
  const told: string[] = [];
  page.on('console', (message) => told.push(message.text()));
  page.on('pageerror', (error) => told.push(String(error.stack)));
  page.on('framenavigated', (frame) => frame === page.mainFrame() && told.push(frame.url()));
  /** The texts of the fingerprint prompts. */
  const fingers: string[] = [];
  page.on('dialog', (question) => {
    fingers.push(question.message());
    void question.accept();
  });
  const hears = (text: string) => page.getByText(text).last().waitFor();
  // The first load is slow in development mode, because the app consists of hundreds of files.
  const timeout = 90_000;
  await page.goto(app.url, { timeout });
  await page.getByText('财务中心').waitFor({ timeout });

  const upper = page.locator('main > section:not([hidden])').last();
  const field = (hint: string) => upper.getByPlaceholder(hint, { exact: true });
  const taps = new Map<string, number>();
  return {
    world: app.sandbox.world,
    page,
    told,
    fingers,
    /** The page, sheet or dialog on top. */
    upper,
    field,
    hears,
    type: (hint: string, text: string) => field(hint).fill(text),
    tap: async (name: string) => {
      await page.waitForTimeout(Math.max(0, (taps.get(name) ?? 0) + DOUBLE_TAP_MS - Date.now()));
      await upper.getByRole('button', { name, exact: true }).last().tap();
      taps.set(name, Date.now());
    },
    tapText: (text: string) => upper.getByText(text).last().tap(),
    goTo: (path: string) => page.evaluate(`location.hash = '#/app/${path}'`),
    slide: async () => {
      await solveCaptcha(page);
      await captchaOf(page).getByText('验证通过').waitFor();
    },
  };
}
