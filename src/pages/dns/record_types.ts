import { hasInvisible } from '#/base/formats';
import type { InputKind } from '#/base/input_kinds';
import type { Columns } from '#/base/lines';
import { parseWebUrl } from '#/base/own_hosts';

/** The rule for the value of one type of DNS record, and its texts. */
interface RecordType {
  readonly takes: (value: string) => boolean;
  /**
   * The input kind of the field for the value: see `Field`. By default, the field is for a host name or an IP address.
   */
  readonly kind?: InputKind;
  /** The error for an invalid value. */
  readonly wrong: string;
  readonly hint: string;
  /** Whether the record always uses the default network line. By default the user can select a line. */
  readonly hasNoLine?: true;
  /** Whether the value ends with a host name. A dot after the host name then makes no difference. */
  readonly endsWithHost?: true;
}

// The letters of all scripts, such as Chinese, and the special characters "（", "）" and "·". A host name can contain
// them.
const WIDE = String.raw`\p{L}\p{M}\p{Nl}\uFF08\uFF09\u00b7`;
const hostName = (inner: string) =>
  new RegExp(
    `^([_\\p{N}${WIDE}]([${inner}\\p{N}${WIDE}]{0,61}[\\p{N}${WIDE}])?\\.)+[${WIDE}]{2,18}\\.?$`,
    'u',
  );
const CNAME = hostName(String.raw`_\-`);
const MX = hostName('-');
const BYTE = String.raw`(\d{1,2}|1\d\d|2[0-4]\d|25[0-5])`;
const IPV4 = new RegExp(String.raw`^${BYTE}(\.${BYTE}){3}$`);
const SRV = /^\d+\s+\d+\s+\d+\s+([a-zA-Z0-9]([a-zA-Z0-9-]{0,61}[a-zA-Z0-9])?\.)+[a-zA-Z]{2,18}$/;
const TEXT = /^[\x20-\x7e\t\r\n]+$/;
const WEB_ADDRESS = /https?:\/\/([\w-]+\.)+[\w-]+/;
const MF = /^https?:\/\/[\da-z.-]+\.[a-z.]{2,6}[/\w.-]*$|^[a-zA-Z0-9._%+-]+@[a-zA-Z0-9.-]+\.[a-zA-Z]{2,}$/;

/** Whether the value contains an invisible character, or a blank that only looks like a space. */
const hasHiddenCharacter = (value: string): boolean => hasInvisible(value) || /[^\S \t\r\n]/.test(value);

/** Accepts an address with a zone, for example "fe80::1%eth0". */
function isIpv6(value: string): boolean {
  const [, address] = /^([\da-fA-F:.]+)(?:%.+)?$/.exec(value.trim()) ?? [];
  return address !== undefined && parseWebUrl(`http://[${address}]/`) !== undefined;
}

const RECORD_TYPES = {
  A: {
    takes: (value) => IPV4.test(value),
    wrong: 'A记录的记录值为IPv4形式（如10.10.10.10）',
    hint: '将域名指向一个IPV4地址',
  },
  CNAME: {
    takes: (value) => CNAME.test(value),
    wrong: 'CNAME记录的记录值为域名形式（如www.example.com）',
    hint: '将域名指向另外一个域名',
    endsWithHost: true,
  },
  MX: {
    takes: (value) => MX.test(value),
    wrong: 'MX记录的记录值为域名形式（如mail.example.com）',
    hint: '将域名指向邮件服务器地址',
    endsWithHost: true,
  },
  TXT: {
    kind: 'text',
    takes: (value) => TEXT.test(value),
    wrong: '记录值格式错误',
    hint: '文本长度限制255，通常做SPF记录（反垃圾邮件）',
  },
  URL: {
    kind: 'text', // `text` keeps full-width characters, which a web address can contain
    takes: (value) => WEB_ADDRESS.test(value) && !hasHiddenCharacter(value),
    wrong: 'URL转发记录的值为域名或URL地址，请重新填写',
    hint: '将域名重定向到另外一个地址',
    hasNoLine: true,
  },
  AAAA: {
    takes: isIpv6,
    wrong: '记录值格式错误',
    hint: '请填写记录值（必填）',
  },
  SRV: {
    takes: (value) => SRV.test(value),
    wrong: 'SRV记录的记录值包含优先级、权重、端口、目标地址，如：5 10 5060 sip.example.com',
    hint: '如5 10 5060 sip.example.com',
    endsWithHost: true,
  },
  MF: {
    kind: 'email',
    takes: (value) => MF.test(value),
    wrong: 'MF记录的记录值如http://www.example.com或者mail@example.com',
    hint: '请输入接收邮箱或URL链接，如mail@example.com或http://www.example.com',
    hasNoLine: true,
  },
} as const satisfies Readonly<Record<string, RecordType>>;
export type RecordTypeName = keyof typeof RECORD_TYPES;

export const recordType = (name: RecordTypeName): RecordType => RECORD_TYPES[name];

/**
 * Returns the input kind (see `Field`) for the value of a record of this type. `type` can be a text that the user has
 * typed.
 */
export function valueKind(type: string): InputKind {
  const known = Object.entries<RecordType>(RECORD_TYPES).find(([name]) => name === type.trim().toUpperCase());
  return known ? (known[1].kind ?? 'domain') : 'text';
}

/**
 * Whether the server would store a character that the user doesn't see. In the values of TXT and URL records, such
 * characters aren't replaced.
 */
export const keepsHiddenCharacter = (type: string, value: string): boolean =>
  valueKind(type) === 'text' && hasHiddenCharacter(value);

/** The values of a line that contains a whole record: host, type, value, network line and priority. */
export const recordColumns: Columns = ([, type = '']) => ['domain', 'code', valueKind(type)];
