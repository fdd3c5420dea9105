import { digits, type Infer, record, text } from '#/base/record';
import { call } from './call';
import { answerWith } from './replies';

/**
 * Returns the certificate for the SDK that reads the phone's advertising id. The first and the last line of the PEM
 * file are missing.
 */
export const getAdvertisingCertificate = call('app/get_appjson', {
  quiet: true,
  fields: () => ({ lx: 'xiaomipz' }),
  reply: ({ data }) => text(data),
});

/** A summary of the agreements, and the newest version that the user has to accept. */
export const Agreements = record({
  title: text,
  btn_text: text,
  content: text,
  version_ios: text,
  version_android: text,
  is_gx_page: text,
});
export type Agreements = Infer<typeof Agreements>;

export const getAgreements = call('app/get_xieyi', { quiet: true, reply: answerWith(Agreements).parse });

/** Reports the first start after the installation. */
export const reportInstallation = call('app/asa_guiyin', { quiet: true });

/** The newest version of the app: build number `ver`, name `ver_name`, release notes `ver_info`. */
export const NewestVersion = record({
  ver: text,
  ver_name: text,
  ver_info: text,
  /** "3" if older versions no longer work. */
  up_type: text,
  down_url: text,
  con_v: text,
  con_url: text,
});
export type NewestVersion = Infer<typeof NewestVersion>;

export const versionCode = ({ ver }: Pick<NewestVersion, 'ver'>): number => digits(ver);

export const getNewestVersion = call('app/get_version', {
  canRetry: true,
  method: 'GET',
  quiet: true,
  reply: answerWith(NewestVersion).parse,
});
