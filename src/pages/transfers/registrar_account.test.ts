import { expect, test } from 'vitest';
import { PAGE } from '../../../tests/open_page';
import { sandboxForEach } from '../../../tests/sandbox_for_each';
import { screenWith } from '../../../tests/screen';
import { AccountForm } from './registrar_account';

const server = sandboxForEach();
const registrar = (zcs: string, xx: string) => ({ zcs, xx, mc: '云栖', gj: '中国', sm: '', wz: '' });

test('of two registrars with one name the chosen one gets the account', async () => {
  const choices = [registrar('a', '10086'), registrar('b', '')];
  const said = screenWith(choices[1]);
  const saved: unknown[] = [];
  const form = new AccountForm(PAGE, { choices, first: choices[0], onSaved: (own) => saved.push(own) });
  expect(form.account).toBe('10086');
  await form.choose();
  await form.submit();
  expect(said.at(-1)).toBe('账号信息不能为空！');
  form.account = ' 168 ';
  server.sandbox.next(
    'user_ym/set_zcszhxx',
    { refuse: '账号不存在' },
    { body: '{"code":1,"msg":"保存成功"}' },
  );
  await expect(form.submit()).rejects.toThrow('账号不存在');
  expect(saved).toEqual([]);
  await form.submit();
  expect(saved).toEqual([registrar('b', '168')]);
  expect(server.sandbox.formsOf('user_ym/set_zcszhxx')).toMatchObject([{}, { zcs: 'b', zhxx: '168' }]);
});
