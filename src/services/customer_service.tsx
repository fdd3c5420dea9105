import { formatPhone, getServiceContact, type ServiceContact } from '#/api/account/account';
import { Cancelled, Failure } from '#/base/failure';
import { language, t } from '#/base/i18n';
import { orEmpty, record, text } from '#/base/record';
import { currentBrand, settings } from '#/base/settings';
import { accountChanged } from '#/base/topics';
import { open, openWebPage, stack, whileOpen } from '#/navigation';
import { webview } from '#/pages/web/routes';
import { openUrl } from '#/platform/launcher';
import { knownAccounts } from '#/storage';
import {
  Button,
  Column,
  ContactCode,
  ContactHeader,
  copyToClipboard,
  escapeHtml,
  showAlert,
  showModal,
  Text,
  toast,
} from '#/ui';
import { saveImage } from './photos';
import { requireSignIn, user } from './user';

let contact: Promise<ServiceContact | null> | undefined;
accountChanged.subscribe(() => {
  contact = undefined;
});

/** Opens the customer service. Korvan shows the contact for the account, Sorvi opens a chat. */
export const showCustomerService = (): Promise<void> =>
  currentBrand() === 'sorvi' ? openServicePage() : showContactCard();

/** Explains how to get an invitation code from the customer service. Sorvi also has a default code for all users. */
export async function helpWithInvitationCode(): Promise<void> {
  if (currentBrand() === 'korvan') return showCustomerService();
  const text = t('默认可以填写：{code}，如您没有邀请码，您可以联系本站客服获取邀请码，请您', {
    code: escapeHtml(settings.INVITATION_CODE),
  });
  await showAlert(`${text}<a href="kf">${t('【咨询客服】')}</a>`, {
    title: t('如何获取邀请码'),
    ok: t('我知道了'),
    closesOnLink: true,
    onLink: showCustomerService,
  });
}

/** Shows the account's contact at the customer service, with the QR codes of the chats. */
async function showContactCard(): Promise<void> {
  const page = stack.page;
  const asked = (contact ??= loadContact());
  const forget = () => {
    if (contact === asked) contact = undefined;
  };
  try {
    const data = await asked;
    if (!data) forget();
    else if (contact === asked && stack.page === page) await showContact(data);
  } catch (error) {
    forget();
    if (error instanceof Failure && !(error instanceof Cancelled)) toast(t('未知异常'));
    throw error;
  }
}

/**
 * If the account has no contact of its own, the server refuses the request. The refusal contains the general contact,
 * which is shown instead.
 */
async function loadContact(): Promise<ServiceContact | null> {
  const { code, data } = await getServiceContact.with({ returnRefusal: true })();
  if (code >= 1 || !data) return data;
  const { IMAGE_URL, SERVICE_WECHAT_QR, SERVICE_QQ_QR } = settings;
  const codes = { wxewm: IMAGE_URL + SERVICE_WECHAT_QR, qqewm: IMAGE_URL + SERVICE_QQ_QR };
  return { ...data, sj: data.mrdh, qq: data.mrqq, xm: '', mrdh: '', mrqq: '', ...codes };
}

const showContact = (data: ServiceContact) =>
  showModal(
    'dialog',
    (close) => (
      <>
        <ContactHeader title={t('客服联系方式')} onClose={() => close()} />
        <Column gap={16} padding={[16, 24]}>
          <Column gap={12} align="center">
            <Text tone="subtitle">{t('长按二维码保存/截图添加在线客服')}</Text>
            <ContactCode src={data.wxewm} framed onLongPress={() => saveImage(data.wxewm)}>
              {t('客服微信')}
            </ContactCode>
            <ContactCode src={data.qqewm} framed onLongPress={() => saveImage(data.qqewm)}>
              QQ:{data.qq}{' '}
              <Button variant="link" onTap={() => copyQq(data)}>
                {t('复制')}
              </Button>
            </ContactCode>
          </Column>
          <Button onTap={() => openUrl(`tel:${data.sj}`)}>
            {t('联系电话')}：{formatPhone(data)}
          </Button>
        </Column>
      </>
    ),
    { closeOnMaskTap: true },
  );

const copyQq = ({ qq }: ServiceContact): Promise<void> => copyToClipboard(qq);

/** Returns the address of the account's customer service. Empty if the server has sent none. */
export const serviceAddress = (): string => user.overview?.kefudz ?? '';

/** Opens the customer service as a web page. The user must be signed in for it. */
export async function openServicePage(): Promise<void> {
  const { page } = stack;
  await requireSignIn();
  const { kefudz: address } = await user.getOverview({ loading: '' });
  if (currentBrand() === 'korvan') {
    if (address) void whileOpen(page, openWebPage)(address);
    else toast(notReady());
    return;
  }
  if (address)
    return void whileOpen(
      page,
      openWebPage,
    )(`${address}${address.includes('?') ? '&' : '?'}lang=${languageTag()}`);
  const { suid, kfappid } = orEmpty(ChatIds)(await knownAccounts.getCurrentExtra());
  if (suid && kfappid) void whileOpen(page, contactUs)(kfappid, suid);
  else toast(notReady());
}

const notReady = () => t('客服初始化失败，请退出登录重试！');

/** The ids of the app and of the account in the chat. */
const ChatIds = record({ suid: text, kfappid: text });

function contactUs(kfappid: string, suid: string): Promise<unknown> {
  const ids = `appid=${encodeURIComponent(kfappid)}&suid=${encodeURIComponent(suid)}`;
  const url = `${settings.CHAT_URL}fk?lang=${languageTag()}&isMobile=1&fs=fk&${ids}&referer=`;
  return open(webview, { url, title: t('客服'), noreload: '1' });
}

/** The chat uses "zh-tw" for traditional Chinese. */
const languageTag = (): string => language.value.toLowerCase().replace(/hk$/, 'tw');
