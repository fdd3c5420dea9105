/*
 * Renders the settings of the user's own shop, or an invitation to sign a contract if the shop is
 * closed. The sections share the draft in the logic: they show facts from `value`, and read and
 * change editable settings through `current`. A change goes into the draft at once but reaches the
 * server only through the submit button, except for the logo and the closing of the shop. The
 * sections assume a loaded shop, which the check at the top of the page guarantees.
 */
import type { OwnShop } from '#/api/shops/own_shop';
import { HiddenFacts } from '#/api/shops/seller_credit';
import { shopSign, shopTerm, shopTitle } from '#/base/brand_texts';
import { t, tChoice, tServer } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page } from '#/navigation';
import { showCustomerService } from '#/services/customer_service';
import {
  Amount,
  Button,
  Card,
  ChoiceRow,
  Column,
  EmptyState,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  HelpButton,
  Icon,
  Image,
  Link,
  Page,
  ResourceView,
  Row,
  Statistics,
  Switch,
  Tag,
  Text,
} from '#/ui';
import { icDefaultShopLogo, icEmptyDp } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import { shopHome, shopSign as shopSignPage } from './routes';
import { ShopSettingLogic } from './shop_setting_logic';
import { closedAs, signingOf } from './signing';

interface LogicProps {
  readonly logic: ShopSettingLogic;
}

export default page(ShopSettingLogic, function ShopSettingPage({ logic }) {
  const own = logic.shop.value;
  // `closedAs` gives the title for a closed shop, and something falsy for an open one.
  const closed = own && closedAs(own, shopTerm());
  if (!own || closed) {
    // Covers loading, failure and a closed shop. Once the shop has loaded, this branch is taken
    // only if `closed` has a text, so the `closed!` inside the view holds.
    return (
      <Page title={shopTitle()}>
        <ResourceView of={logic.shop} fields={[1, 3, 9, 2]}>
          {() => <Closed title={closed!} />}
        </ResourceView>
      </Page>
    );
  }
  // From here on the shop is loaded and open. That is why this form and its sections can use
  // `value!` and `current!`; a section rendered outside this branch would break on them.
  return (
    <FormPage title={shopTitle()} submit={{ text: t('修改'), onTap: () => logic.save() }}>
      <Card>
        <FieldRow
          of={logic.shop}
          rules={logic.rules}
          field="dpmc"
          kind="text"
          label={`${shopSign()}${t('名称')}`}
          placeholder={`${t('请输入')}${shopTerm(t('展示'))}${t('名称')}`}
        />
      </Card>
      <State logic={logic} />
      <Hidden logic={logic} />
      <Access logic={logic} />
      <Numbers logic={logic} />
      <Card>
        <ChoiceRow
          label={`${shopTerm()}${t('首页域名默认排序方式')}`}
          choices={own.pxs.map(tChoice)}
          value={logic.shop.current!.px}
          onChoose={(px) => logic.shop.change({ px })}
          placeholder={t('默认')}
        />
      </Card>
    </FormPage>
  );
});

/**
 * Replaces the whole form, so a closed shop offers no settings to edit and no submit button.
 */
const Closed = ({ title }: { readonly title: string }) => (
  <>
    <EmptyState
      picture={icEmptyDp}
      title={title}
      text={t('开通{shop}需要进行{shop}签约', { shop: shopTerm() })}
    />
    <Row justify="center">
      <Button onTap={() => openWebPage(webLink('shopSignIntroLink'))}>{t('了解详情')}</Button>
    </Row>
  </>
);

function State({ logic }: LogicProps) {
  const { uid } = logic.shop.value!;
  // The logo is read from the draft, so a newly chosen one appears as soon as `chooseLogo` has
  // changed it. `uid` can't be edited and comes from the loaded value.
  const { dplogo } = logic.shop.current!;
  const none = <Icon of={icDefaultShopLogo} size={36} />;
  // The status tag is a fixed text, because a closed shop never gets as far as this section.
  return (
    <Card>
      <FormRow label={`${shopSign()}${t('状态')}`} onTap={() => open(shopHome, { dpid: uid })}>
        <Tag tone="success">{t('正常')}</Tag>
        <Link onTap={() => logic.closeShop()}>{`${t('关闭')}${shopTerm()}`}</Link>
      </FormRow>
      <Signing of={logic.shop.value!} />
      <FormRow
        label={`${shopTerm()}Logo`}
        error={logic.rules.error('dplogo')}
        onTap={() => logic.chooseLogo()}
      >
        <Image src={dplogo} size={36} radius={8} placeholder={none} fallback={none} />
      </FormRow>
    </Card>
  );
}

/** Shows the type of the shop, the state of its contract, and the next step. */
function Signing({ of: own }: { readonly of: OwnShop }) {
  // `signingOf` decides what is shown, but names its targets only by a key. `papers` is optional
  // and adds a second link.
  const { state, tone, text, target, papers } = signingOf(own);
  // Turns the key of a target into the action for it. Another target in `signingOf` needs an entry
  // here as well.
  const go = {
    sign: () => open(shopSignPage),
    service: showCustomerService,
    // The address of the contract comes with the shop, unlike the general agreement below, which
    // is the same link for everyone.
    contract: () => openWebPage(own.qyht),
    agreement: () => openWebPage(webLink('domainSignServiceProtocol')),
  };
  return (
    <FormRow label={`${shopSign()}${t('类型')}`}>
      {own.lxtxt && <Tag>{tServer(own.lxtxt)}</Tag>}
      <Link tone="primary" onTap={go[target]}>
        {text}
      </Link>
      {papers && <Link onTap={go[papers.target]}>{papers.text}</Link>}
      {state && <Text tone={tone}>[{state}]</Text>}
    </FormRow>
  );
}

/** The information that a shop can hide. `why` explains the consequences if they aren't obvious. */
const hidden = (): readonly {
  /**
   * Also the key in `dpycsz` that the switch reads and changes, so an entry here is enough to get
   * a working switch.
   */
  readonly key: keyof HiddenFacts;
  readonly name: string;
  readonly why?: string;
}[] => [
  { key: 'dptx', name: `${shopTerm()}${t('头像')}` },
  { key: 'dpmc', name: `${shopTerm()}${t('名称')}` },
  { key: 'dpid', name: `${t('排行榜')}${shopTerm()}ID` },
  { key: 'mjxy', name: t('卖家信用等级') },
  {
    key: 'ykjdpid',
    name: t('一口价搜索ID'),
    why: t('如开启ID隐藏，则一口价列表中，将不支持通过ID搜索。'),
  },
  {
    key: 'mjid',
    name: t('卖家ID'),
    why: t('如开启卖家ID隐藏，则不会显示您的卖家ID，并且无法通过ID 访问到您的出售推广地址'),
  },
  { key: 'kdsj', name: t('开店时间') },
];

function Hidden({ logic: { shop: own } }: LogicProps) {
  // If the server sent no setting, an empty record is parsed to get an object that the switches
  // can read. The draft itself keeps null until a switch is tapped. `save` looks at the loaded
  // value, so its warning still appears after such a tap.
  const dpycsz = own.current!.dpycsz ?? HiddenFacts.parse({});
  // A tap stores a copy of the whole object with one key reversed: if `mjxy` is false, the copy
  // has true and the other keys keep their values. The general help text belongs to the group and
  // is attached to the last row only.
  return (
    <Card title={t('隐藏信息')}>
      {hidden().map(({ key, name, why }, at, all) => (
        <FormRow
          key={key}
          label={
            why ? (
              <Row gap={4}>
                {name}
                <HelpButton size={14} onTap={() => showNotes({ bt: t('说明'), sm: why }, t('我知道了'))} />
              </Row>
            ) : (
              name
            )
          }
          help={
            at === all.length - 1
              ? t('选择隐藏后头像、名称、排行榜ID、信用等级相关信息将会被隐藏')
              : undefined
          }
        >
          <Switch
            checked={dpycsz[key]}
            onTap={() => own.change({ dpycsz: { ...dpycsz, [key]: !dpycsz[key] } })}
            label={name}
          />
        </FormRow>
      ))}
    </Card>
  );
}

function Access({ logic: { shop: own } }: LogicProps) {
  // `sfkf` has the opposite sense of the switch: true means that the shop is closed to visitors.
  // With false the switch is on, and a tap stores true and turns it off. `scuid` is only
  // displayed.
  const { sfkf, scuid } = own.current!;
  // The brand's word for an account, used in the label, the hint and the help so that they agree.
  const account = shopTerm(t('账户'));
  return (
    <>
      <Card>
        <FormRow
          label={`${shopTerm()}${t('是否开放访问')}`}
          help={t('选择不开放后别人无法进入{shop}，但是您发布的域名会在整个一口价列表中，不影响出售。', {
            shop: shopTerm(),
          })}
        >
          <Switch
            checked={!sfkf}
            onTap={() => own.change({ sfkf: !sfkf })}
            label={`${shopTerm()}${t('是否开放访问')}`}
          />
        </FormRow>
      </Card>
      <Card>
        <FieldRow
          of={own}
          field="gluid"
          kind="text"
          label={`${t('关联')}${account}ID`}
          placeholder={t('输入多个{account}id，请以逗号分隔', { account })}
          lines={2}
          help={t(
            '设置关联{account}ID，最多设置30个(逗号隔开)，设置后关联{account}出售的域名将在您{shop}的出售列表中展示。',
            { account, shop: shopTerm() },
          )}
        >
          <Text size={13} tone="subtitle">
            {shopTerm()}
            {t('收藏人数')}
            {scuid}
            {t('个')}
          </Text>
        </FieldRow>
      </Card>
    </>
  );
}

interface NumberFieldProps extends LogicProps {
  /**
   * The settings of the draft that this field can edit. The first and the last are amounts in
   * yuan, the two in the middle are percentages.
   */
  readonly by: 'dxtx' | 'jgbl' | 'kjbl' | 'kjzuidj';
  readonly name: string;
  readonly hint: string;
  readonly advice: string;
}

/** A field for an amount in yuan or a percentage. */
function NumberField({ logic: { shop: own }, by, name, hint, advice }: NumberFieldProps) {
  // Decides the kind of input and the sign next to it: `dxtx` gets "¥" in front, `kjbl` gets "%"
  // behind. A new key for an amount has to be added here too, or it is treated as a percentage.
  const isAmount = by === 'dxtx' || by === 'kjzuidj';
  // The typed text goes into the draft under the key `by`, without any conversion here.
  return (
    <FormRow
      label={name}
      help={advice}
      below={
        <Field
          kind={isAmount ? 'yuan' : 'percent'}
          value={own.current![by]}
          onInput={(text) => own.change({ [by]: text })}
          placeholder={hint}
          ariaLabel={name}
          before={isAmount && <span>¥</span>}
          after={!isAmount && <span>%</span>}
        />
      }
    />
  );
}

function Numbers({ logic }: LogicProps) {
  // Both are facts about the shop that can't be edited, so they come from the loaded value and not
  // from the draft.
  const { bzj, sj } = logic.shop.value!;
  // As the advice texts explain, 0 switches off the message, the reminder and the lowest price.
  // With `dxtx` at 1000, a sale for 1000 or more sends a message. With `kjbl` at 50, a domain
  // offered for 1000 accepts no bid below 500, and 100 rules out any lower bid. With `kjzuidj` at
  // 200, a domain offered for 199 can't be bargained over.
  return (
    <>
      <Card>
        <NumberField
          logic={logic}
          by="dxtx"
          name={t('域名售出短信通知')}
          hint={t('请输入金额')}
          advice={t('设置为0则代表关闭短信通知，设置大于0则对售出价格≥的域名进行短信通知。')}
        />
        <Column padding={[0, 0]}>
          <Statistics
            of={[
              { name: t('您已付保证金'), value: <Amount value={bzj} tone="title" /> },
              { name: `${shopTerm()}${t('开通时间')}`, value: <Text size={13}>{sj}</Text> },
            ]}
          />
        </Column>
      </Card>
      <Card>
        <NumberField
          logic={logic}
          by="jgbl"
          name={t('一口价修改后价格差比例设置')}
          hint={t('请输入比例')}
          advice={t(
            '设置0为不提醒，一口价修改后的价格与上次价格差比例，若达到或低于设置的比例会进行提醒，默认0%',
          )}
        />
        <NumberField
          logic={logic}
          by="kjbl"
          name={t('砍价可接受报价百分比')}
          hint={t('请输入比例')}
          advice={t(
            '若买家提交的报价低于您当前可接受报价的比例，则不允许提交砍价，默认50%（如您不愿意接受他人砍价请设置100%）',
          )}
        />
        <NumberField
          logic={logic}
          by="kjzuidj"
          name={t('砍价最低发布价格')}
          hint={t('请输入砍价最低发布价格')}
          advice={t('当域名发布价格低于此价格时，不允许提交砍价，不限制请设置为0')}
        />
      </Card>
    </>
  );
}
