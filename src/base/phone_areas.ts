const LOOSE = /^\d{8,12}$/;
const EIGHT_OR_NINE = /^\d{8,9}$/;

/**
 * The regions whose mobile numbers are accepted, in the order of the picker. `number` matches the part after the area
 * code.
 */
export const phoneAreaList = [
  { code: '+86', name: '中国大陆', number: /^1\d{10}$/ },
  { code: '+852', name: '中国香港', number: /^[4-9]\d{7}$/ },
  { code: '+95', name: '缅甸', number: /^9\d{8,9}$/ },
  { code: '+856', name: '老挝', number: /^\d{8,10}$/ },
  { code: '+855', name: '柬埔寨', number: EIGHT_OR_NINE },
  { code: '+63', name: '菲律宾', number: /^0?9\d{9}$/ },
  { code: '+61', name: '澳大利亚', number: /^04\d{8}$/ },
  { code: '+49', name: '德国', number: /^1[5-7]\d{8,10}$/ },
  { code: '+7', name: '俄罗斯', number: LOOSE },
  { code: '+33', name: '法国', number: LOOSE },
  { code: '+82', name: '韩国', number: LOOSE },
  { code: '+1', name: '加拿大', number: LOOSE },
  { code: '+1', name: '美国', number: LOOSE },
  { code: '+60', name: '马来西亚', number: /^01\d{8,9}$/ },
  { code: '+960', name: '马尔代夫', number: /^[79]\d{6,7}$/ },
  { code: '+81', name: '日本', number: /^0\d{9,10}$/ },
  { code: '+40', name: '罗马尼亚', number: /^7\d{9}$/ },
  { code: '+66', name: '泰国', number: /^[689]\d{8}$/ },
  { code: '+90', name: '土耳其', number: /^5\d{9}$/ },
  { code: '+36', name: '匈牙利', number: EIGHT_OR_NINE },
  { code: '+65', name: '新加坡', number: /^[89]\d{7}$/ },
  { code: '+98', name: '伊朗', number: /^9\d{9}$/ },
  { code: '+39', name: '意大利', number: /^3\d{8,9}$/ },
  { code: '+91', name: '印度', number: /^[6-9]\d{9}$/ },
  { code: '+62', name: '印度尼西亚', number: /^0\d{9,11}$/ },
  { code: '+44', name: '英国', number: /^07\d{9}$/ },
  { code: '+853', name: '中国澳门', number: /^6\d{7}$/ },
  { code: '+886', name: '中国台湾', number: /^09\d{8}$/ },
] as const;

/** Whether the number, without its area code, is valid in a region with this code. */
export const isValidPhoneWithPrefix = (number: string, code: string): boolean =>
  phoneAreaList.some((area) => area.code === code && area.number.test(number));

/**
 * Returns the region of an area code, to be translated with `t`. The result for +1 names two regions. Undefined if the
 * code is unknown.
 */
export const phoneAreaName = (code: string): string | undefined =>
  phoneAreaList
    .filter((area) => area.code === code)
    .map((area) => area.name)
    .join('或') || undefined;
