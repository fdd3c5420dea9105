import type { Endpoint } from '../index';

/**
 * A country or region: its name `v` and the regions in it, `s`. Countries also have a country code `c` and a calling
 * code `p`.
 */
const place = (
  v: string,
  s: readonly object[] = [],
  more: { readonly c?: string; readonly p?: string } = {},
) => ({
  v,
  s,
  ...more,
});

const PLACES = [
  place('中国', [place('浙江', [place('杭州'), place('宁波')]), place('江苏', [place('南京')])], {
    c: 'CN',
    p: '86',
  }),
  place('中国香港', [place('九龙'), place('新界', [place('沙田')])], { c: 'HK', p: '852' }),
  place('新加坡', [], { c: 'SG', p: '65' }),
];

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user/controller/address.json': () => PLACES,
};
