/*
 * Pins down the exact requests that certification, identity check and Alipay calls send, because
 * the server's field names have no other check here. `captureRequests` runs a call and yields its
 * path and fields as one string. The remaining tests cover how ids and document codes are
 * normalised.
 */
import { expect, test, vi } from 'vitest';
import { captureRequests } from '../../../tests/capture_requests';
import { bindAlipay, boundHanloId } from '../account/bindings';
import { getIdentityCheck } from '../security/verification';
import {
  addCertification,
  documentKind,
  updateCertification,
  uploadCertificationPicture,
} from './certification';

const scan = (name: string) => ({ name, bytes: Uint8Array.of(1) });

// Adding a certification sends even its empty fields, while an update drops them, so `zjlx: ''`
// vanishes but `zjlx: '2'` is sent.
test.each([
  [
    () => addCertification('companyDocument', { gsmc: '某公司', gshm: '91', sfztu3: 'c.jpg' }),
    'user_main/renzheng_add sjhm= code= jiamb= zjlx=5 xing= ming= sfzhm1= sfztu1= sfztu2= gsmc=某公司 gshm=91 sfztu3=c.jpg rzsj=1',
  ],
  [() => updateCertification({ zjlx: '', id: '7', type: 'zjgx' }), 'user_main/renzheng_gx id=7 type=zjgx'],
  [
    () => updateCertification({ zjlx: '2', sm: 'why', id: '7', type: 'zjgx' }),
    'user_main/renzheng_gx id=7 type=zjgx sm=why zjlx=2',
  ],
  [
    () => uploadCertificationPicture('passport', scan('id.card.JPG')),
    'user_main/renzheng_up hz=9_hz.JPG zd=hz',
  ],
  [() => uploadCertificationPicture('document', scan('id.')), 'user_main/renzheng_up qt=9_qt.png zd=qt'],
  [() => getIdentityCheck('7', '验证手机'), 'user_main/get_yzxx id=7 czlx=验证手机 ym=验证手机'],
  [() => bindAlipay('a@b.cn', { isChange: false }), 'user_zfb/bdzfb zfbzh=a@b.cn editzfb='],
])('the call %s sends the request %s', async (run, sent) => {
  // Upload names start with the current time, so a fixed clock turns `id.card.JPG` into
  // `9_hz.JPG`.
  vi.spyOn(Date, 'now').mockReturnValue(9);
  expect(await captureRequests(run)).toBe(sent);
  vi.restoreAllMocks();
});

// An id of 0, even padded with spaces, counts as not bound, so `bindhl` is tried next.
test.each([
  [{ isbdhl: ' 0 ', bindhl: '123' }, '123'],
  [{ isbdhl: '7', bindhl: '123' }, '7'],
  [{ isbdhl: '', bindhl: '0' }, ''],
])('boundHanloId() for %j returns "%s"', (info, id) => {
  expect(boundHanloId(info)).toBe(id);
});

test('documentKind() returns the kind of document for a code, and "unknown" for an unknown code', () => {
  // ' 3 ' matches only after trimming; '6' matches no code and takes the fallback.
  expect([' 3 ', '6', ''].map((zjlx) => documentKind({ zjlx }))).toEqual([
    'companyLicense',
    'unknown',
    'unknown',
  ]);
});
