/*
 * Renders the card where the user types one or several domains to order, with an optional remark,
 * group and budget. The input lives in the `BackorderDomainsLogic` that is passed down: the parts
 * of the card read from it and call back into it, and keep no state themselves. In single mode the
 * server's check of the domain appears under the field, and its `zt` decides both the words and
 * what a tap on the link does.
 */
import type { BackorderCheck } from '#/api/backorders/orders';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, openWebPage } from '#/navigation';
import { requireSignIn, user } from '#/services/user';
import {
  Card,
  Chip,
  Chips,
  ChoiceRow,
  Column,
  Divider,
  escapeHtml,
  Field,
  FieldRow,
  FormRow,
  inTone,
  LineCount,
  Link,
  Row,
  Text,
  Tip,
} from '#/ui';
import { auctionDetail } from '../auctions/routes';
import { listingDetail } from '../market/routes';
import { batchRegister } from '../registration/routes';
import type { BackorderDomainsLogic } from './backorder_domains_logic';
import { backorderLines, reminderAdd } from './routes';

interface LogicProps {
  readonly logic: BackorderDomainsLogic;
}

/** The fields for the domains, and for the remark, group and budget of the orders. */
export function BackorderedDomainsCard({ logic }: LogicProps) {
  const { domains, rules, isRemarkOpen } = logic;
  return (
    <Card>
      <FormRow
        label={t('预订域名')}
        error={rules.error('domains')}
        below={domains.isBatch ? <ManyDomains logic={logic} /> : <OneDomain logic={logic} />}
      >
        <Text size={13}>
          <Row gap={5}>
            <Link onTap={() => logic.turn()}>{domains.isBatch ? t('单个预订') : t('批量预订')}</Link>
            <Divider />
            <Link onTap={() => logic.toggleRemark()}>{isRemarkOpen ? t('取消备注') : t('添加备注')}</Link>
            <Divider />
            <Link onTap={() => open(backorderLines)}>{t('按格式预订')}</Link>
          </Row>
        </Text>
      </FormRow>
      {domains.isBatch && (
        <FormRow label={t('导入我收藏的域名')} onTap={() => logic.importCollected()}>
          <Text tone="link">{t('一键导入')}</Text>
        </FormRow>
      )}
      {isRemarkOpen && <Remark logic={logic} />}
    </Card>
  );
}

/**
 * Typing goes through `typeOne`, unlike in `ManyDomains`, which writes `domains.text` directly.
 * The result is shown only while the logic has a `status`, and it names `logic.name` instead of
 * the text in the field.
 */
const OneDomain = ({ logic }: LogicProps) => (
  <Column gap={8}>
    <Field
      kind="domain"
      value={logic.domains.text}
      onInput={(text) => logic.typeOne(text)}
      placeholder={t('请输入需要预订的域名')}
    />
    {logic.status && <Standing name={logic.name} status={logic.status} />}
  </Column>
);

/**
 * The first entry of `endings` has an empty ending, so its chip reads "全部" and counts all domains
 * that can be ordered. Tapping a chip moves the domains with other endings out of the field, so
 * the line count below covers just the domains that are still shown.
 */
const ManyDomains = ({ logic: { domains } }: LogicProps) => (
  <Column gap={8}>
    <Chips>
      {domains.endings.map(({ ending, size }) => (
        <Chip key={ending} selected={ending === domains.ending} onTap={() => domains.show(ending)}>
          {ending || t('全部')}({size})
        </Chip>
      ))}
    </Chips>
    <Field
      monospace
      kind="domains"
      value={domains.text}
      onInput={(text) => (domains.text = text)}
      lineLimit={domains.max}
      placeholder={t('请输入需要预订的域名')}
      lines={8}
    />
    <Row justify="end">
      <LineCount of={domains.text} />
    </Row>
  </Column>
);

/**
 * A signed-out user gets a plain row that asks for sign-in in place of the group choices. The
 * budget is offered to agents only.
 */
const Remark = ({ logic }: LogicProps) => (
  <>
    <FieldRow
      of={logic}
      field="remark"
      kind="text"
      label={t('域名备注')}
      placeholder={t('备注方便您在预订时就记录域名特性')}
    />
    {user.isSignedIn ? (
      <ChoiceRow
        label={t('域名分组')}
        choices={logic.groups}
        value={logic.groupId}
        onChoose={(id) => (logic.groupId = id)}
      />
    ) : (
      <FormRow label={t('域名分组')} onTap={requireSignIn}>
        <Text tone="hint">{t('请选择')}</Text>
      </FormRow>
    )}
    {user.isAgent && (
      <FieldRow
        of={logic}
        field="budget"
        label={t('域名预算')}
        placeholder={t('设置离线竞价的预算')}
        kind="yuan"
      />
    )}
  </>
);

/**
 * `text` and `link` are untranslated: `Standing` passes them to `t` when it renders, because the
 * table is built once, when the module loads. `onTap` gets both the name and the id, since some
 * target pages need the one and some the other.
 */
interface Advice {
  readonly text: string;
  readonly link: string;
  readonly onTap: (name: string, id: string) => unknown;
}

const REMIND: Advice = {
  text: '未在删除列表中，暂时无法预订。',
  link: '添加提醒',
  onTap: (name) => open(reminderAdd, [name]),
};
/**
 * Why a domain can't be ordered, and a link to what the user can do instead. The keys are the `zt` of the server's
 * reply.
 */
const ADVICE: Readonly<Record<number, Advice>> = {
  0: REMIND,
  1: {
    text: '当前还未注册，您现在可以：',
    link: '立即注册',
    onTap: (name) => open(batchRegister, { domains: [name], isCartEnter: false }),
  },
  2: REMIND,
  3: {
    text: '当前正在：出售中，您现在可以：',
    link: '立即购买',
    onTap: (_, id) => open(listingDetail, { data: id }),
  },
  4: {
    text: '当前正在：竞拍中，您现在可以：',
    link: '去竞价',
    onTap: (_, id) => open(auctionDetail, id),
  },
};

interface StandingProps {
  readonly name: string;
  readonly status: BackorderCheck;
}

/** Shows whether the typed domain can be ordered. */
function Standing({ name, status: { zt, id, scsj, sclx, mianfei } }: StandingProps) {
  // The `href` can stay empty because `onLink` of the tip handles the tap. A message has at most
  // one link, so the handler doesn't need to know which one was tapped.
  const link = (text: string) => `<a href="">${text}</a>`;
  const advice = ADVICE[zt];
  const words = () => {
    if (advice) return t(advice.text) + link(t(advice.link));
    // State 5 is the one that shows a deletion time and type instead of advice. A state that is
    // neither 5 nor in `ADVICE` adds no words, so just the result prefix with the name remains.
    if (zt !== 5) return '';
    const free = mianfei === 1 && `，${inTone('success', t('该域名支持免保证金预订[0元保证金]'))}`;
    // The server's texts are escaped because they are joined with markup. `free` is `false` unless
    // `mianfei` is 1, and `|| ''` keeps the word "false" out of the message.
    return `${t('删除时间')}：${escapeHtml(scsj)}，${t('删除类型：')}${link(escapeHtml(tServer(sclx)))}${free || ''}`;
  };
  return (
    <Tip
      kind="hint"
      persistent
      onLink={() => (advice ? advice.onTap(name, id) : openWebPage(webLink('deleteLx')))}
    >
      {inTone('error', '* ') + t('结果：域名{name}，', { name: escapeHtml(toDisplayDomain(name)) }) + words()}
    </Tip>
  );
}
