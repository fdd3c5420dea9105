import { expect, test } from 'vitest';
import { Draft } from './draft';

test('if the user types while a `Draft` is loading or saving, the typed values stay when the reply arrives', async () => {
  let name = 'old';
  const profile = new Draft({ load: async () => ({ name, phone: '1' }) });
  expect(profile.current).toBeUndefined();
  const loading = profile.refresh();
  profile.change({ phone: '2' });
  await loading;
  expect(profile.current).toEqual({ name: 'old', phone: '2' });

  const sent = profile.current!;
  profile.change({ name: 'typed meanwhile' });
  profile.markSaved(sent);
  expect(profile.current).toEqual({ name: 'typed meanwhile', phone: '2' });
  profile.reset();
  expect(profile.current).toEqual({ name: 'old', phone: '2' });
  name = 'new';
  await profile.refresh();
  expect(profile.current).toEqual({ name: 'new', phone: '1' });
});
