import { expect, test } from 'vitest';
import { NoResponse } from '#/base/failure';
import { mockDialogs } from '../../tests/mock_dialogs';
import { PAGE } from '../../tests/open_page';
import { setupSandbox } from '../../tests/setup_sandbox';
import { PlaceAbroad } from './place_abroad';

const server = setupSandbox('sorvi');

test('PlaceAbroad offers the places that the server knows, and lets the user type other places', async () => {
  const place = new PlaceAbroad(PAGE);
  const choose = async (step: number, name: string) => {
    mockDialogs(name);
    await place.choose(step);
  };
  server.sandbox.injectFaults('user/controller/address.json', { loseReply: true });
  await expect(choose(0, '中国')).rejects.toThrow(NoResponse);
  expect([place.country, place.missing]).toEqual([undefined, '请选择国家地区']);

  await choose(0, '中国');
  expect(place.sent).toEqual({ guojia: 'CN', sheng: '浙江', shi: '杭州' });
  await choose(1, '江苏');
  expect(place.sent).toEqual({ guojia: 'CN', sheng: '江苏', shi: '南京' });

  await choose(0, '中国香港');
  expect([place.sent.sheng, place.missing]).toEqual(['九龙', '请输入市区']);
  place.type(2, '油尖旺');
  expect([place.sent.shi, place.missing]).toEqual(['油尖旺', undefined]);

  await choose(0, '新加坡');
  expect([place.sent, place.missing]).toEqual([{ guojia: 'SG', sheng: '', shi: '' }, '请输入省份']);
  place.type(1, ' ');
  expect(place.missing).toBe('请输入省份');
});
