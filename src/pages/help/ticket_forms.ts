import type { TicketType } from '#/api/help';
import { t } from '#/base/i18n';
import { byBrand } from '#/base/settings';
import { webLink } from '#/base/web_links';
import type { Route } from '#/navigation';
import { inTone } from '#/ui';
import { certificationPhone } from '../certification/routes';
import { authenticatorChange, protectionQuestion } from '../security/routes';

/** Defines the form for a type of ticket. */
interface TicketFormSpec {
  /** Whether the user can edit the title. If undefined, the form shows no title, and the name of the type is sent. */
  readonly title?: 'editable' | 'readonly';
  readonly customTitle?: string;
  readonly description?: 'needed' | 'optional';
  readonly customDesc?: string;
  /** Whether the field for the description is larger. */
  readonly isLong?: true;
  readonly attachments?: 'image' | 'file';
  readonly needsAttachment?: true;
  /** Whether the form asks for a reason. The yes-or-no questions of the type are always shown. */
  readonly showReason?: true;
  readonly showShopId?: true;
  /**
   * The page on which users can change the setting themselves, without a ticket. This is only possible if they can lift
   * the operation protection. The form shows a link to this page instead of `tip`.
   */
  readonly switchLink?: Route<void>;
  /** A note below the fields of the form. It can contain a link. */
  readonly tip?: string;
}

type Kind = (type: Pick<TicketType, 'bt' | 'mb'>) => TicketFormSpec;

/** A form with a title, a description and pictures. */
const written: Kind = ({ bt }) => ({
  title: 'editable',
  customTitle: bt.trim(),
  description: 'needed',
  attachments: 'image',
  tip: red(t('如果是域名问题请一定要说明哪个域名')),
});
/**
 * Returns a form that asks only for a reason, and the questions that belong to the ticket type. `more` adds other
 * fields.
 */
const asked = (more?: TicketFormSpec) => (): TicketFormSpec => ({ showReason: true, ...more });
const titled =
  (customTitle: string): Kind =>
  (type) => ({ ...written(type), customTitle });

/**
 * The ticket types whose form needs more than the data from the server. The key is the type's name in simplified
 * Chinese, `hk` is its name in traditional Chinese.
 */
const KINDS: Readonly<Record<string, readonly [hk: string, Kind]>> = {
  店铺违规信息举报: ['店鋪違規信息舉報', asked({ showShopId: true, attachments: 'image' })],
  修改密保: ['修改密保', asked({ switchLink: protectionQuestion })],
  修改手机: ['修改手機', asked({ switchLink: certificationPhone })],
  修改MFA验证: ['修改MFA驗證', asked({ switchLink: authenticatorChange })],
  修改邮箱: ['修改郵箱', asked()],
  注销账户: ['註銷賬戶', () => ({ showReason: true, tip: cancellation() })],
  黑名单申诉: [
    '黑名單申訴',
    (type) => ({ ...written(type), customTitle: '', customDesc: type.mb.trim() || blacklist() }),
  ],
  CN入库权限: ['CN入庫權限', titled('申请开通CN入库权限')],
  资金提现: ['資金提現', titled('申请结算可提现金额')],
  合作平台转赠账户: ['合作平台轉贈賬戶', titled('申请绑定合作平台转赠账户')],
  域名解封申诉: [
    '域名解封申訴',
    (type) => ({
      ...written(type),
      description: 'optional',
      attachments: 'file',
      tip:
        red(t('请填写您要申诉的域名，仅限单一域名；并按不良应用域名申诉说明上传材料图片')) +
        link(webLink('domainAppealHelpUrl'), t('《申诉流程及材料下载地址》')),
    }),
  ],
  一口价域名解封申诉: [
    '一口價域名解封申訴',
    (type) => ({ ...written(type), description: 'optional', attachments: 'file' }),
  ],
  结算异常申诉: [
    '結算異常申訴',
    (type) => ({
      ...written(type),
      title: 'readonly',
      customTitle: t(SETTLEMENT),
      attachments: 'file',
      needsAttachment: true,
      tip: `* ${t(byBrand(SETTLEMENT_TIP))}${link(PAPERS, t('《申诉流程及材料下载地址》'))}`,
    }),
  ],
  转入入库: [
    '轉入入庫',
    (type) => ({
      ...written(type),
      isLong: true,
      tip:
        red(t('请根据《承诺函》内容填写完整资料，填写完成后上传承诺函图片')) +
        link(webLink('domainIntoCommitment'), t('点击下载承诺函')),
    }),
  ],
};
export const SETTLEMENT = '结算异常申诉';
export const SHOP_REPORT = '店铺违规信息举报';

const SETTLEMENT_TIP = {
  korvan:
    '请填写您要申诉的结算编号，可放入最多10个结算编号。并按照关于账户合法使用及交易的承诺函要求上传申诉材料。 ',
  sorvi:
    '请填写您要申诉的结算编号，可放入最多10个结算编号。并按照账户交易活动合规性声明与承诺书要求上传申诉材料。 ',
};

const red = (text: string): string => inTone('error', `* ${text} `);
const link = (address: string, text: string): string => `<a href="${address}">${text}</a>`;

const lines = (...texts: readonly string[]): string => texts.map((text) => t(text)).join('\n');

const blacklist = (): string =>
  lines(
    '我本人***，因***进入了黑名单，需要对本账号进行申诉，在此保证以下信息真实、合法、有效。',
    '基本资料：',
    '姓名：',
    '联系方式：',
    '申诉理由与依据：',
    '账户后续使用用途：',
    '请将*替换成自己的真实信息。',
    '身份证明：请在下方上传身份证正反面。',
  );

const cancellation = (): string =>
  `${lines(
    '注销账户须知：',
    '您好，为保证您的账户、财产安全，在您提交注销申请生效前，需同时满足以下条件：',
    '1、账户处于正常使用安全状态。',
    '2、账户内无资产（如域名、资金等），无未结清款项，不存在虚拟权益未使用或未实现情况（如积分、优惠券等），店铺已关闭（如开设店铺）。',
    '3、若使用账户授权登录其他平台，确保解除权限关系且没有通过此账户接入未完成或有争议的服务。',
    '4、账户无任何纠纷争议，包括投诉举报。',
    '',
    '温馨提醒：',
    '1、账户注销行为不可逆，一旦注销将无法进行恢复，您应自行备份所有信息，操作之前请确认与账户有关的所有服务均已进行妥善处理。',
    '2、账户注销成功后，本平台和所有使用此账户授权登录的其他平台将同步注销，您将无法访问或找回账户。',
    '3、账户注销成功后，您的账户积分将被清空，相关权益也将失效（如申请发票）。',
    '4、在账号注销期间，若该账号涉及被投诉/诉讼、被国家机关调查，我司有权终止注销流程且无需经过您的另行同意。',
    '5、请注意，注销账户不代表账户注销前的账户行为或者相关责任得到豁免和免除。',
    '6、账户注销需要一定的周期，请您耐心等待。',
  ).replaceAll('\n', '<br>')}<br>${inTone(
    'error',
    t('请您仔细阅读上述注意事项，点击提交后将视为您知晓并同意上述须知，同时该工单将进入处理中状态。'),
  )}`;

/**
 * A placeholder for the address of the appeal documents, used in the link of a tip. The server sends the real address
 * with the ticket types.
 */
export const PAPERS = 'papers:';

/**
 * Returns the key of a type in `KINDS`, for its name in simplified or traditional Chinese. Returns any other name
 * unchanged.
 */
export const ticketKey = (name: string): string =>
  Object.keys(KINDS).find((key) => key === name || KINDS[key]![0] === name) ?? name;

/** Whether both names mean the same ticket type. Other pages pass the name in the user's language. */
export const isSameTicketType = (one: string, other: string): boolean =>
  ticketKey(one) === ticketKey(other) || t(one) === t(other);

/** Returns the form for a ticket type. Without a type, returns the form that most types have. */
export function ticketFormSpec(type?: TicketType): TicketFormSpec {
  if (!type) return written({ bt: '', mb: '' });
  const kind = KINDS[ticketKey(type.name)]?.[1] ?? (type.isbd.length > 0 ? asked() : written);
  return kind(type);
}
