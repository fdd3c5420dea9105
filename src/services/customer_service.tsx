import { formatPhone, getServiceContact, type ServiceContact } from '#/api/account/account';
import { Failure, Interrupted } from '#/base/failure';
import { always, record, text } from '#/base/record';
import { flavor, settings } from '#/base/settings';
import { language, t } from '#/base/texts';
import { accountLeft } from '#/base/topics';
import { open, own, stack, toWeb } from '#/navigation';
import { webview } from '#/pages/web/routes';
import { openUrlString } from '#/platform/launcher';
import { knownAccounts } from '#/storage';
import { tell, plain, Button, Column, ContactCode, ContactHead, copy, showLayer, Text, toast } from '#/ui';
import { saveImage } from './photos';
import { needSignIn, user } from './user';

let contact: Promise<ServiceContact | null> | undefined;
accountLeft.follow(() => {
  contact = undefined;
});

/** Opens the customer service: in Korvan the contact of the account, in Sorvi a chat. */
export const showCustomerService = (): Promise<void> =>
  flavor() === 'soRvi' ? openServicePage() : showContactCard();

/** Helps who has no invitation code: the customer service gives one, and Sorvi has one for everybody. */
export async function helpWithInvitationCode(): Promise<void> {
  if (flavor() === 'koRvan') return showCustomerService();
  const text = t('默认可以填写：{code}，如您没有邀请码，您可以联系本站客服获取邀请码，请您', {
    code: plain(settings.INVITATION_CODE),
  });
  await tell(`${text}<a href="kf">${t('【咨询客服】')}</a>`, {
    title: t('如何获取邀请码'),
    ok: t('我知道了'),
    closesOnLink: true,
    onLink: showCustomerService,
  });
}

/** Shows whom the account can ask, with the codes of their chats. */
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
    if (error instanceof Failure && !(error instanceof Interrupted)) toast(t('未知异常'));
    throw error;
  }
}

/** For accounts without a contact the refusal names the general one. */
async function loadContact(): Promise<ServiceContact | null> {
  const { code, data } = await getServiceContact.with({ mayRefuse: true })();
  if (code >= 1 || !data) return data;
  const { IMAGE_URL, SERVICE_WECHAT_QR, SERVICE_QQ_QR } = settings;
  const codes = { wxewm: IMAGE_URL + SERVICE_WECHAT_QR, qqewm: IMAGE_URL + SERVICE_QQ_QR };
  return { ...data, sj: data.mrdh, qq: data.mrqq, xm: '', mrdh: '', mrqq: '', ...codes };
}

const showContact = (data: ServiceContact) =>
  showLayer(
    'dialog',
    (close) => (
      <>
        <ContactHead title={t('客服联系方式')} onClose={() => close()} />
        <Column gap={16} pad={[16, 24]}>
          <Column gap={12} align="center">
            <Text tone="subtitle">{t('长按二维码保存/截图添加在线客服')}</Text>
            <ContactCode src={data.wxewm} framed onLongPress={() => saveImage(data.wxewm)}>
              {t('客服微信')}
            </ContactCode>
            <ContactCode src={data.qqewm} framed onLongPress={() => saveImage(data.qqewm)}>
              QQ:{data.qq}{' '}
              <Button look="link" onTap={() => copyQq(data)}>
                {t('复制')}
              </Button>
            </ContactCode>
          </Column>
          <Button onTap={() => openUrlString(`tel:${data.sj}`)}>
            {t('联系电话')}：{formatPhone(data)}
          </Button>
        </Column>
      </>
    ),
    { light: true },
  );

const copyQq = ({ qq }: ServiceContact): Promise<void> => copy(qq);

/** Where the account's customer service can be reached; empty when the server names no place. */
export const serviceAddress = (): string => user.overview?.kefudz ?? '';

/** Opens the customer service as a page of the web, for those who are signed in. */
export async function openServicePage(): Promise<void> {
  const { page } = stack;
  await needSignIn();
  const { kefudz: address } = await user.info();
  if (flavor() === 'koRvan') {
    if (address) void own(page, toWeb)(address);
    else toast(notReady());
    return;
  }
  if (address)
    return void own(page, toWeb)(`${address}${address.includes('?') ? '&' : '?'}lang=${languageTag()}`);
  const { suid, kfappid } = always(ChatIds)(await knownAccounts.getCurrentExtra());
  if (suid && kfappid) void own(page, contactUs)(kfappid, suid);
  else toast(notReady());
}

const notReady = () => t('客服初始化失败，请退出登录重试！');

/** The ids of the app and the account at the chat. */
const ChatIds = record({ suid: text, kfappid: text });

function contactUs(kfappid: string, suid: string): Promise<unknown> {
  const ids = `appid=${encodeURIComponent(kfappid)}&suid=${encodeURIComponent(suid)}`;
  const url = `${settings.CHAT_URL}fk?lang=${languageTag()}&isMobile=1&fs=fk&${ids}&referer=`;
  return open(webview, { url, title: t('客服'), noreload: '1' });
}

/** The chat calls traditional Chinese "zh-tw". */
const languageTag = (): string => language.value.toLowerCase().replace(/hk$/, 'tw');
