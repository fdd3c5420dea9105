import { expect, test } from 'vitest';
import { type PopupKind, PopupQueue } from './popup_queue';

const soon = () => new Promise((done) => setTimeout(done));

test('pop-ups appear one at a time, the most important kind first', async () => {
  let canShow = true;
  const queue = new PopupQueue(() => canShow);
  const shown: string[] = [];
  const settled: string[] = [];
  let close = () => {};
  const ask = (type: PopupKind, name: string = type) =>
    void queue
      .enqueue(() => {
        shown.push(name);
        return new Promise<void>((done) => (close = done));
      }, type)
      .then(() => settled.push(name));

  for (const type of ['kanjiaMsg', 'waitPay', 'chargeVerify'] as const) ask(type);
  ask('kanjiaMsg', 'newer');
  await soon();
  expect([shown, settled]).toEqual([['chargeVerify'], ['kanjiaMsg']]);
  for (let i = 0; i < 3; i++) {
    close();
    await soon();
  }
  expect(shown).toEqual(['chargeVerify', 'waitPay', 'newer']);

  ask('waitPay', 'again');
  ask('kanjiaMsg', 'another');
  await soon();
  close();
  await soon();
  expect(shown.slice(3), 'a reminder appears only once, a notice each time').toEqual(['another']);

  // Another account signs in while a pop-up of the previous account is still open.
  queue.reset();
  ask('waitPay', 'theirs');
  await soon();
  close();
  await soon();
  ask('waitPay', 'theirs again');
  await soon();
  expect(shown.slice(4)).toEqual(['theirs']);

  canShow = false;
  ask('kanjiaMsg', 'hidden');
  await soon();
  canShow = true;
  ask('chargeVerify');
  await soon();
  close();
  await soon();
  expect(shown.slice(5), 'a pop-up that could not open is dropped').toEqual(['chargeVerify']);
});

test("a pop-up that fails doesn't stop the next one", async () => {
  const queue = new PopupQueue(() => true);
  const failed = queue.enqueue(() => Promise.reject(new Error('a fault')), 'waitPay');
  let shown = false;
  await queue.enqueue(async () => (shown = true), 'kanjiaMsg');
  await failed;
  expect(shown).toBe(true);
});
