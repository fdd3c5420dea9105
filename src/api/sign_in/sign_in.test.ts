import { expect, test } from 'vitest';
import { captureRequests } from '../../../tests/capture_requests';
import { formatPhone, SignInState } from '../account/account';
import { bindKey, KeyBinding, prepareKey } from './fingerprint';
import { SignInAnswer, signInByEmail, signInByPassword, signInBySms } from './sign_in';

const signed = KeyBinding.parse({ credential_id: 'c', bind_challenge_id: '7' });
const key = { publicKey: 'P', signature: 'S' };

test.each([
  [() => signInByPassword('trader', 'abc'), 'user_zh/p_login re_yx=trader re_mm=900150983cd24fb0d69'],
  [
    () => signInByPassword('trader', 'abc', { fs: 'mfa', mfacode: '123456' }),
    'user_zh/p_login re_yx=trader re_mm=900150983cd24fb0d69 fs=mfa mfacode=123456',
  ],
  [() => signInBySms('138', '1234'), 'user_zh/p_login shouji=138 yzm=1234 fs=yzm'],
  [() => signInBySms('138', '1234', '9'), 'user_zh/p_login shouji=138 yzm=1234 fs=yzm uid=9'],
  [() => signInByEmail('a@b.cn', '1234'), 'user_zh/p_login re_yx=a@b.cn fs=yxyzm yzm=1234'],
  [() => prepareKey({ name: '', appVersion: '' }), 'user_zh/swsb_prepare_bind pt=zhiwen'],
  [
    () => bindKey(signed, key, { name: 'Pixel', appVersion: '', id: 'D' }),
    'user_zh/swsb_bind pt=zhiwen credential_id=c public_key=P algorithm=ECDSA_P256_SHA256_V1 bind_challenge_id=7 signature=S device_name=Pixel device_hash=D',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

test('SignInAnswer reads the message token from `kvapptoken` or, if that is empty, from `token`', () => {
  expect(SignInAnswer.parse({ token: 'x', kvapptoken: '' }).kvapptoken).toBe('x');
  expect(SignInAnswer.parse({ token: 'x', kvapptoken: 'y' }).kvapptoken).toBe('y');
});

test('SignInState contains balances only if the user is signed in', () => {
  expect(SignInState.parse({ code: 1, qian: { zqian: '9' } }).qian).toMatchObject({ zqian: '9', jdqian: '' });
  expect(SignInState.parse({ code: -1, qian: { zqian: '9' } }).qian.zqian).toBe('');
  expect(SignInState.parse({ code: 1, qian: '0' }).qian.zqian).toBe('');
});

test('formatPhone() groups the digits of a phone number', () => {
  const numbers = ['138 0000 0168', '13800000168', '400 800 1234', '010-88886666', '12', ''];
  expect(numbers.map((sj) => formatPhone({ sj }))).toEqual([
    '138 0000 0168',
    '138 0000 0168',
    '400 8001 234',
    '010-88886666',
    '12',
    '',
  ]);
});
