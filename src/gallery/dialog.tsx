import { useEffect, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { stack } from '#/navigation';
import {
  askAccount,
  askAddress,
  askAmount,
  askDate,
  askDateRange,
  askDomains,
  askPhrase,
  askText,
  askVerification,
  Button,
  Card,
  Carousel,
  Column,
  ContactCode,
  ContactHeader,
  CountDownButton,
  DomainName,
  Dropdown,
  Field,
  Footer,
  FormRow,
  FormSheet,
  Icon,
  Menu,
  Page,
  Row,
  searchDomains,
  SelectableText,
  showActionSheet,
  showCamera,
  showConfirm,
  showImageViewer,
  showModal,
  showPanel,
  showPicker,
  showSheet,
  showTips,
  SmsCodeButton,
  SortMenu,
  Text,
} from '#/ui';
import { icDefaultShopLogo, iconAdd } from '#/ui/pictures';
import { drawn } from './drawn';
import { nothing } from './nothing';

/** Returns a page that opens a dialog at once, and shows the result of the dialog. A button opens the dialog again. */
const opens = (title: string, open: () => Promise<unknown>) => () => {
  const [answer, setAnswer] = useState<unknown>();
  const show = async () => setAnswer((await open()) ?? null);
  useEffect(() => void show(), []);
  return (
    <Page title={t(title)}>
      <Column gap={16} padding={16}>
        <Button onTap={show}>{t('再次打开')}</Button>
        {answer !== undefined && <Text>{JSON.stringify(answer)}</Text>}
      </Column>
    </Page>
  );
};

export const Question = opens('确认', () =>
  showConfirm(
    t('点击关闭域名保护，表示您对保护的域名，想要恢复到可转移所有权状态，取消后，方可进行转移和交易等操作。'),
    { title: t('是否确定关闭域名保护？') },
  ),
);
export const Amount = opens('金额', () =>
  askAmount({
    title: t('修改({name})预算', { name: 'yunqi.example' }),
    placeholder: t('最高预算'),
    value: '130000',
  }),
);
export const Account = opens('账户', () => askAccount([8806217, '8806218', null], t('请选择账户')));
export const Verification = opens('验证', () =>
  askVerification({ kind: 'typePhone', title: t('验证手机'), value: '138****0000' }),
);

export const Choice = opens('选择', () =>
  showActionSheet(
    [
      { value: 1, label: t('自用品牌') },
      { value: 2, label: t('客户代持') },
      { value: 3, label: t('旧模板'), disabled: true, note: t('[已过期]') },
    ],
    { title: t('请选择分组'), chosen: 2 },
  ),
);
export const Typing = opens('备注', () =>
  askText({
    kind: 'text',
    title: t('设置"{name}"备注', { name: 'yunqi.example' }),
    placeholder: t('请输入备注'),
    value: t('客户代持'),
    maxLength: 500,
  }),
);
export const Phrase = opens('确认', () =>
  askPhrase({
    title: t('您确定要出售域名吗？'),
    about: t('为避免误操作，请输入"我同意出售"确认'),
    placeholder: t('请输入我同意出售'),
    phrase: t('我同意出售'),
    link: true,
  }),
);
export const Sheet = opens('已选择的域名', () =>
  showSheet(
    t('已选择的域名'),
    () =>
      ['yunqi.example', 'xn--fiqs8s.example'].map((domain) => (
        <Card key={domain}>
          <DomainName name={domain} size={14} />
        </Card>
      )),
    { ground: true },
  ),
);
export const FormInSheet = opens('添加分组', () =>
  showSheet<true>(
    t('添加分组'),
    (close) => (
      <FormSheet submit={{ text: t('提交'), onTap: () => close(true) }}>
        <Card>
          <FormRow label={t('名称')}>{t('数字域名')}</FormRow>
          <FormRow label={t('排序')}>1</FormRow>
        </Card>
      </FormSheet>
    ),
    { height: 'content', ground: true },
  ),
);
export const Tips = opens('提示', () =>
  showTips(t('域名到期后将无法解析，<b>请尽快续费</b>。详见<a href="/help/1.htm">说明</a>。'), {
    bottom: (close) => (
      <Footer>
        <Button wide onTap={() => close(true)}>
          {t('确定')}
        </Button>
      </Footer>
    ),
  }),
);

const code = `data:image/svg+xml;base64,${btoa(icDefaultShopLogo)}`;
export const Contact = opens('联系客服', () =>
  showModal('dialog', (close) => (
    <>
      <ContactHeader title={t('联系客服')} onClose={() => close()} />
      <Column align="center" gap={16} padding={16}>
        <ContactCode src={code} onLongPress={nothing}>
          {t('客服微信')}
        </ContactCode>
        <ContactCode src={code} onLongPress={nothing} framed>
          {t('客服微信')}
        </ContactCode>
      </Column>
    </>
  )),
);
export const SearchSheet = opens('搜索', () => searchDomains({ words: 'a.example,b.example' }));
export const SearchDialog = opens('搜索', () => askDomains());

export const Wheel = opens('选择', () =>
  showPicker([t('自用品牌'), t('客户代持'), t('旧模板')], { title: t('请选择分组'), chosen: t('客户代持') }),
);
export const DateAndTime = opens('日期', () =>
  askDate({ title: t('保价截止时间'), value: new Date(2027, 2, 18, 9, 42), time: true }),
);
export const Dates = opens('日期', () => askDateRange({ start: new Date(2027, 2, 18) }));
export const Address = opens('地区', () => askAddress());
export const Pictures = opens('图片', async () =>
  showImageViewer(
    [{ name: '1.png', bytes: await drawn('a7Kp') }, 'https://pictures.example/2.png'],
    0,
    nothing,
  ),
);
export const Camera = opens('相机', async () => (await showCamera()) && null);

const signIn = () =>
  stack.show('page', (entry) => {
    entry.view = () => <Page title={t('登录')}>{null}</Page>;
  });

const SORTS = [
  { label: '默认排序', title: '删除时间' },
  { label: '从近到远', title: '从近到远' },
];

export function Panels() {
  const [sort, setSort] = useState(SORTS[0]!);
  const [state, setState] = useState(0);
  const [order, setOrder] = useState(0);
  const states = [t('全部'), t('正常'), t('即将到期'), t('已到期')].map((label, value) => ({ value, label }));
  const orders = [t('到期时间'), t('注册时间')].map((label, value) => ({ value, label }));
  const filter = () =>
    showPanel(
      (close) => (
        <Column gap={12} padding={16}>
          <Field kind="domain" value="" placeholder={t('请输入域名')} onInput={nothing} />
          <Row gap={10}>
            <Button wide variant="plain" onTap={signIn}>
              {t('登录')}
            </Button>
            <Button wide onTap={() => close()}>
              {t('确定')}
            </Button>
          </Row>
        </Column>
      ),
      { label: t('筛选') },
    );
  return (
    <Page title={t('面板')} action={{ text: t('筛选'), onTap: filter }}>
      <Card padding={[0, 16]}>
        <Row justify="space-between">
          <Dropdown choices={states} value={state} onChoose={setState} />
          <Dropdown choices={orders} value={order} onChoose={setOrder} />
          <Dropdown choices={orders} value={order} onChoose={setOrder} text={t('加载')} loading />
        </Row>
      </Card>
      <Card>
        <Row justify="space-between">
          <Text>{states[state]!.label}</Text>
          <SortMenu of={SORTS} chosen={sort} onChoose={setSort} />
          <Menu label={t('添加')} choices={states} onChoose={setState}>
            <Icon of={iconAdd} size={24} />
          </Menu>
        </Row>
      </Card>
    </Page>
  );
}

export const Marking = () => (
  <Page title={t('复制')}>
    <Card>
      <Column gap={60} padding={[60, 0]} align="start">
        <DomainName name="international-logistics-platform-of-the-world.example" selectable />
        <SelectableText>{t('域名备注自动同步到预订域名，竞价域名。')}</SelectableText>
        <CountDownButton onTap={async () => true} />
        <Row gap={8}>
          <SmsCodeButton onTap={async () => true} />
        </Row>
      </Column>
    </Card>
    <Card padding={0}>
      <Carousel
        label={t('活动')}
        shape={4.5}
        everyMs={4000}
        pages={['--primary', '--success', '--warning'].map((color) => (
          <div key={color} style={{ height: '100%', background: `var(${color})` }} />
        ))}
      />
    </Card>
  </Page>
);
