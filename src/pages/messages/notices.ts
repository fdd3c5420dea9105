/*
 * Turns a message from the server into the title, tag, parts and links that the interface draws.
 * `noticeOf` finds the kind of the message, looks up its function in `NOTICES` and calls it with
 * the content and the whole message. The texts of parts can contain HTML, so the functions escape
 * names and IDs before they put them into a sentence. Most functions leave out the parts that need
 * content when there is none, and small helpers build the parts that several notices share.
 */
import {
  type Message,
  type MessageContent,
  noticeKind,
  type NoticeKind,
  siteLink,
} from '#/api/messages/conversations';
import { shopTerm } from '#/base/brand_texts';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { currentBrand } from '#/base/settings';
import { open, openWebPage } from '#/navigation';
import { escapeHtml, htmlToText, type NoticeContent, type NoticePart } from '#/ui';
import { backorderDomains } from '../backorders/routes';
import { ticketDetails } from '../help/routes';

/**
 * Creates the notice for a message. Some messages have no content (`nr`). Their notices have little more than a title.
 */
type Draw = (nr: MessageContent | undefined, message: Message) => NoticeContent;

/**
 * These two names are the only tones that `status` accepts. Tags use the shorter names "error" and
 * "success" instead.
 */
const GOOD = 'success-text';
const BAD = 'error-text';

/**
 * The `as const` keeps the tone as the literal type "error". Without it, the tone would widen to
 * string.
 */
const red = (text: string) => ({ text, tone: 'error' }) as const;
const green = (text: string) => ({ text, tone: 'success' }) as const;
/**
 * The text is escaped before the tag is put around it. In the other order, the tag itself would be
 * escaped and readers would see it as characters.
 */
const strong = (text: string): string => `<b>${escapeHtml(text)}</b>`;
/**
 * The domain is converted to its display form first and escaped after that, so the escaping covers
 * exactly the characters that are shown.
 */
const strongDomain = (ym: string): string => strong(toDisplayDomain(ym));
const status = (value: string, tone: typeof GOOD | typeof BAD): NoticePart => ({
  name: t('域名状态'),
  value,
  tone,
});
/**
 * Needs nothing but `url`, so callers can pass any object that has one. The link is worked out
 * when the user taps, not when the notice is created.
 */
const details = (nr: Pick<MessageContent, 'url'>) => ({
  text: t('查看详情'),
  onTap: () => openWebPage(siteLink(nr)),
});

/** Creates a notice about domains that were moved to another account. */
const moved =
  (title: string, sentence: (from: string, to: string) => string): Draw =>
  (nr) => ({
    title: t(title),
    tag: red(t('重要')),
    parts: [
      ...(nr ? [{ text: sentence(escapeHtml(nr.uid), escapeHtml(nr.puid)) }, { names: nr.ymlb }] : []),
      { text: t('如非本人操作，那么证明您的账户已被盗，或者尽快联系我们，否则视为您本人操作！'), tone: BAD },
    ],
  });

/** Returns the parts of a notice that name the domains of a transfer from another registrar. */
const entered = (nr: MessageContent | undefined): readonly NoticePart[] =>
  nr
    ? [{ text: t('账户ID：{uid}，您好，您转入进本站的域名', { uid: escapeHtml(nr.uid) }) }, { names: nr.ym }]
    : [];

/**
 * The function that creates the notice, for each kind of message. Messages about withdrawals have no such function and
 * aren't shown.
 */
const NOTICES: Readonly<Partial<Record<NoticeKind, Draw>>> = {
  // Title, banner and address come from the message itself, and only the text comes from the
  // content. The text is translated, reduced from HTML to plain text and then escaped, because the
  // part would read it as HTML again. Without content, the notice has a title and banner but can't
  // be tapped.
  system: (nr, { bt, tu, url }) => ({
    title: tServer(bt),
    banner: tu,
    parts: nr?.nr ? [{ text: escapeHtml(htmlToText(tServer(nr.nr))) }] : [],
    onTap: nr && (() => openWebPage(url)),
  }),
  // The sentence has the domain in bold as markup, so the value for {domain} comes from
  // `strongDomain`, which has escaped it already. The link needs the content's address and is left
  // out with it.
  auctionReward: (nr) => ({
    title: t('竞价奖励提醒'),
    tag: green(t('竞价奖金')),
    parts: nr
      ? [
          { text: t('恭喜您，账户ID：{uid}，获得奖金', { uid: escapeHtml(nr.uid) }) },
          { sum: t('竞价奖金'), of: nr.qian },
          {
            text: t('您在本站竞价域名 {domain}，由于您是出价第2名，并且符合活动条件，特别对您做出奖励', {
              domain: strongDomain(nr.ym),
            }),
          },
        ]
      : [],
    link: nr && details(nr),
  }),
  // The reason is a text from the server, so it goes through `tServer`, while the fixed texts go
  // through `t`.
  auctionCancel: (nr) => ({
    title: t('竞价取消提醒'),
    parts: nr
      ? [
          { text: t('您好，您的竞价域名竞价已取消') },
          { domain: nr.ym },
          status(t('竞价已取消'), BAD),
          { name: t('取消原因'), value: tServer(nr.sclxsc) },
        ]
      : [],
  }),
  // The first sentence depends on the brand and the domain, see `orderable`. A remark is added
  // only if `bz` isn't empty, so there is no empty remark line. The link opens the backorder page
  // with this one domain in its list.
  rushOrder: (nr) => ({
    title: t('抢注预订提醒'),
    parts: nr
      ? [
          { text: orderable(nr.ym) },
          { domain: nr.ym },
          ...(nr.bz ? [{ remark: nr.bz }] : []),
          { name: t('预订截止时间'), value: nr.scsj, tone: 'warning-text' },
        ]
      : [],
    link: nr && { text: t('去预订抢注'), onTap: () => open(backorderDomains, [nr.ym]) },
  }),
  // The first sentence is outside the check for content, so this notice has a part even without
  // content. That is why `uid` needs a fallback here and not in the other functions.
  domainSell: (nr) => ({
    title: t('域名售出提醒'),
    parts: [
      { text: t('账户ID：{uid}，您好，您的域名已售出', { uid: escapeHtml(nr?.uid ?? '') }) },
      ...(nr
        ? [
            { domain: nr.ym },
            { name: t('出售价格'), value: `¥${amountText(nr.qian)}` },
            status(t('已售出'), GOOD),
            { name: t('备注'), value: nr.tudata },
          ]
        : []),
    ],
  }),
  // The number of coupons uses the same kind of part as an amount of money, with its own unit. The
  // expiry text is fixed and isn't worked out from a date in the message.
  couponOutDate: (nr) => ({
    title: t('优惠券到期提醒'),
    parts: nr
      ? [
          { text: t('账户ID：{uid}，您好，您的优惠券即将过期', { uid: escapeHtml(nr.uid) }) },
          { sum: t('即将过期券数'), of: nr.num, unit: t('张') },
          { name: t('过期时间'), value: t('明天到期'), tone: BAD },
          { name: t('备注'), value: t('请尽快使用，过期后将自动作废！') },
        ]
      : [],
  }),
  domainExchange: moved('域名交换通知', (uid, puid) =>
    t('您的账户ID：{uid}，已经把下列域名成功(转移)到用户ID：{puid}', { uid, puid }),
  ),
  pushSafe: moved('域名push安全提醒', (uid, puid) =>
    t('您的账户ID：{uid}，已经把下列域名成功PUSH(转移)到用户ID：{puid}', { uid, puid }),
  ),
  pushReceiveSafe: moved('域名push接收安全提醒', (uid, puid) =>
    t('您的账户ID：{uid}，已经把下列域名带价PUSH(转移)给了用户ID：{puid}', { uid, puid }),
  ),
  // The demand to accept or refuse stays even without content. Only the sender, the price and the
  // domain names depend on it. Both account IDs are escaped, because they are put into the
  // sentence.
  pushReceive: (nr) => ({
    title: t('域名push接收提醒'),
    parts: [
      ...(nr
        ? [
            {
              text: t('您的账户ID：{uid}，用户{puid}把下列域名带价PUSH(转移)到您的账户', {
                uid: escapeHtml(nr.uid),
                puid: escapeHtml(nr.puid),
              }),
            },
            { sum: t('域名带价'), of: nr.qian },
            { names: nr.ymlb },
          ]
        : []),
      { text: t('请尽快接受或拒绝，如7天内未进行操作系统将拒绝该请求！'), tone: BAD },
    ],
  }),
  creditReturn: (nr) => ({
    title: t('归还信用额度提醒'),
    tag: red(t('急')),
    parts: nr
      ? [
          { text: t('账户ID：{uid}，您好，您使用本站申请额度功能，现已超时', { uid: escapeHtml(nr.uid) }) },
          { sum: t('申请额度'), of: nr.qian },
          { text: t('请尽快归还，超出规定归还时间将开始计算服务费'), tone: BAD },
        ]
      : [],
  }),
  // The amount comes from `xy` here, while `creditReturn` reads `qian` for a part with the same
  // label.
  creditAdjust: (nr) => ({
    title: t('额度调整通知'),
    parts: nr
      ? [
          { text: t('账户ID：{uid}，您好，您的账户信用额度已调整', { uid: escapeHtml(nr.uid) }) },
          { sum: t('申请额度'), of: nr.xy },
          { name: t('调整原因'), value: t('信用良好') },
          { name: t('备注'), value: t('信用额度的多少决定您可在本站临时借款金额的多少'), tone: GOOD },
        ]
      : [],
    link: details(nr ?? { url: '' }),
  }),
  // The first sentence names no account, so it is shown without content too. The domain, its state
  // and the reason are added together or not at all.
  redemption: (nr) => ({
    title: t('域名赎回提醒'),
    parts: [
      { text: t('您的域名已被赎回') },
      ...(nr
        ? [{ domain: nr.ym }, status(t('已被赎回'), BAD), { name: t('退款原因'), value: tServer(nr.sclxsc) }]
        : []),
    ],
  }),
  soldOut: (nr) => ({
    title: t('域名下架通知'),
    parts: nr
      ? [
          { text: t('账户ID：{uid}，您好，您出售的域名已下架', { uid: escapeHtml(nr.uid) }) },
          { domain: nr.ym },
          status(t('已下架'), BAD),
          { name: t('下架原因'), value: tServer(nr.sm) },
        ]
      : [],
  }),
  // The account is only escaped, while the domain is also made bold. Both values must be ready for
  // HTML before `t` puts them into the sentence.
  surpass: (nr) => ({
    title: t('主推超越通知'),
    parts: nr
      ? [
          {
            text: t('账户：{uid}，您好，您的域名：{domain}，一口价(主推)排名，已被他人超越！', {
              uid: escapeHtml(nr.uid),
              domain: strongDomain(nr.ym),
            }),
          },
        ]
      : [],
  }),
  // The word for a shop comes from `shopTerm` each time a notice is created, in the title as well
  // as in the sentence. A fixed text here would ignore the brand.
  shopClose: (nr) => ({
    title: `${shopTerm()}${t('被封通知')}`,
    tag: red(t('封')),
    parts: nr
      ? [
          { text: t('账户ID：{uid}，您好，您在本站开设的域名出售{shop}已被封', shopOf(nr)) },
          { name: t('被封原因'), value: tServer(nr.sm) },
        ]
      : [],
  }),
  shopReOpen: (nr) => ({
    title: `${shopTerm()}${t('解封通知')}`,
    tag: green(t('已解封')),
    parts: nr
      ? [
          { text: t('账户ID：{uid}，您好，您在本站开设的域名出售{shop}已解封', shopOf(nr)) },
          { name: t('备注'), value: t('您可以继续在本站进行域名出售，但必须遵守本站出售规则哦。') },
        ]
      : [],
  }),
  // The name of the template goes into the sentence and is therefore escaped. The reason is a
  // separate value in the error tone.
  templateUnpass: (nr) => ({
    title: t('模板未通过审核'),
    tag: red(t('未过审')),
    parts: nr
      ? [
          {
            text: t('账户ID：{uid},您好，您添加的模板《{name}》未通过审核', {
              uid: escapeHtml(nr.uid),
              name: escapeHtml(nr.mbmc),
            }),
          },
          { name: t('未过原因'), value: tServer(nr.sm), tone: BAD },
        ]
      : [],
  }),
  putInApply: (nr) => ({
    title: t('入库申请已处理'),
    tag: red(t('未过审')),
    parts: nr
      ? [
          {
            text: t('账户ID：{uid}，您好，您提交的外部域名入库申请({id})已处理完毕！', {
              uid: escapeHtml(nr.uid),
              id: escapeHtml(nr.id),
            }),
          },
          { name: t('处理结果'), value: t('已处理') },
        ]
      : [],
  }),
  // `entered` adds nothing without content, but the state and the remark stay. The notice then
  // still tells the result, without naming the domains.
  intoSuccess: (nr) => ({
    title: t('转入成功通知'),
    tag: green(t('成功')),
    parts: [
      ...entered(nr),
      status(t('转入成功'), GOOD),
      { name: t('备注'), value: t('可以进入本站开始管理该域名啦') },
    ],
  }),
  intoFail: (nr) => ({
    title: t('转入失败通知'),
    tag: red(t('失败')),
    parts: [
      ...entered(nr),
      status(t('转入失败'), BAD),
      { name: t('备注'), value: t('费用已退到您的账户，如有疑问请联系本站客服') },
    ],
  }),
  transferCode: (nr) => ({
    title: t('转移密码错误'),
    tag: red(t('失败')),
    parts: [
      ...entered(nr),
      {
        text: t('出现转移密码错误，请确认您提交的是否正确的转移密码，如果需要修正转移密码，请联系本站客服'),
        tone: BAD,
      },
    ],
  }),
  // The link and the notice itself share `read`, so a tap on either opens the same ticket. The
  // title of the question was typed by a user; `strong` escapes it, so it must not be escaped a
  // second time here.
  question: (nr) => {
    const read = () => open(ticketDetails, nr?.id ?? '');
    return {
      title: t('有问必答已回复'),
      parts: nr
        ? [
            {
              text: t('账户ID：{uid} 您好，您提交的问题"{title}"已经回复', {
                uid: escapeHtml(nr.uid),
                title: strong(nr.bt),
              }),
            },
          ]
        : [],
      link: { text: t('查看回复'), onTap: read },
      onTap: read,
    };
  },
  // The title is taken from the message, so it is there even when the content is missing.
  common: (nr, { bt }) => ({ title: tServer(bt), parts: nr?.nr ? [{ text: tServer(nr.nr) }] : [] }),
};

/**
 * Gives the two values for the sentences of `shopClose` and `shopReOpen`. It can stand below
 * `NOTICES` because it is called only when a notice is created, after the module has been loaded.
 */
const shopOf = ({ uid }: MessageContent) => ({ uid: escapeHtml(uid), shop: shopTerm() });

/**
 * Returns the text about a domain that can be backordered. Korvan doesn't sell .org domains, so its text about such a
 * domain is only market information.
 */
const orderable = (ym: string): string =>
  currentBrand() === 'korvan' && ym.endsWith('.org')
    ? t(
        '您好，您感兴趣的过期域名 “{domain}”  现在可以开放抢注预约，请及时关注。（此为市场信息提醒，仅供参考）',
        { domain: escapeHtml(toDisplayDomain(ym)) },
      )
    : t('您好，您在本站添加的过期域名，已经可以在本站预订抢注了');

/** Returns the notice for a message. Undefined for kinds of messages that this app doesn't show. */
export function noticeOf(message: Message): NoticeContent | undefined {
  // Only the digits of `lx` count: a value such as "a24" is looked up as "24".
  const kind = noticeKind(message.lx.replace(/\D/g, ''));
  // A null content is turned into undefined, the only empty value that the functions accept. Both
  // an unknown kind and a kind without a function end as undefined, so callers must handle that.
  return kind && NOTICES[kind]?.(message.nr ?? undefined, message);
}
