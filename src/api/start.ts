import { digits, type Of, record, text } from '#/base/record';
import { call } from './call';
import { resp } from './replies';

/** The body of the certificate that opens the service for advertising ids. */
export const getOaidInitKey = call('app/get_appjson', {
  quiet: true,
  fields: () => ({ lx: 'xiaomipz' }),
  reply: ({ data }) => text(data),
});

/** The agreements in short, with the newest version that the user has to accept. */
export const RespLaunchProtocolData = record({
  title: text,
  btn_text: text,
  content: text,
  version_ios: text,
  version_android: text,
  is_gx_page: text,
});
export type RespLaunchProtocolData = Of<typeof RespLaunchProtocolData>;

export const launchProtocol = call('app/get_xieyi', { quiet: true, reply: resp(RespLaunchProtocolData).of });

/** Reports the first start after an installation. */
export const guiyin = call('app/asa_guiyin', { quiet: true });

/** The newest version of the app, and what is new in it. */
export const UpdateData = record({
  ver: text,
  ver_name: text,
  ver_info: text,
  /** "3" when older versions no longer work. */
  up_type: text,
  down_url: text,
  con_v: text,
  con_url: text,
});
export type UpdateData = Of<typeof UpdateData>;

export const versionCode = ({ ver }: Pick<UpdateData, 'ver'>): number => digits(ver);

export const getVersion = call('app/get_version', {
  method: 'GET',
  quiet: true,
  reply: resp(UpdateData).of,
});
