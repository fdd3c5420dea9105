import { useEffect, useMemo, useState } from 'preact/hooks';
import { getCharacterPicture } from '#/api/captcha';
import { nextAmount } from '#/base/bids';
import { t } from '#/base/i18n';
import { DomainLines } from '#/state';
import {
  ActiveFilter,
  AmountInput,
  Button,
  Card,
  Chip,
  Chips,
  Column,
  Consent,
  ConsentCheckbox,
  DomainLinesInput,
  DomainName,
  Field,
  FormPage,
  FormRow,
  FormTab,
  ImgCaptcha,
  ImgCaptchaLogic,
  LineCount,
  ownPhoneArea,
  Page,
  PasswordField,
  PhoneField,
  PickerField,
  PinnedChips,
  RadioGroup,
  Row,
  SideMenu,
  SlideCaptcha,
  Switch,
  TabBar,
  Tag,
  Text,
  Tip,
} from '#/ui';
import { drawn } from './drawn';
import { nothing } from './nothing';
import { answerWith } from './server';

const terms = new Consent(() => [{ text: t('《域名模板服务协议》') }]);

export function Form() {
  const [name, setName] = useState('蓝海');
  const [kind, setKind] = useState('1');
  return (
    <FormPage
      title={t('新增模板')}
      submit={{ text: t('添加'), onTap: nothing }}
      consent={<ConsentCheckbox of={terms} />}
    >
      <Tip>{t('请务必填写真实的信息，如因信息不真实而造成域名被停止解析甚至被删除，责任自负！')}</Tip>
      <Card>
        <FormRow label={t('模板类型')}>{t('域名通用模板')}</FormRow>
        <FormRow label={t('模板名称')} error={t('模板名称长度为3-50个字符！')}>
          <Field
            variant="bare"
            align="end"
            kind="text"
            value={name}
            onInput={setName}
            placeholder={t('请输入模板名称，3-50位的字符')}
          />
        </FormRow>
        <FormRow label={t('公司名称')}>
          <Button variant="link">{t('企业认证')}</Button>
        </FormRow>
        <FormRow onTap={nothing}>
          <Text ellipsis>{t('杭州蓝海数字科技有限公司')}</Text>
        </FormRow>
        <FormRow onTap={nothing} error={t('联系人不能为空！')}>
          <Text tone="hint">{t('请选择')}</Text>
        </FormRow>
      </Card>
      <Card>
        <FormRow label={t('选择所在地区')} onTap={nothing}>
          {t('浙江省 杭州市 西湖区')}
        </FormRow>
        <FormRow label={t('类型')}>
          <RadioGroup choices={{ 企业: '1', 个人: '2' }} value={kind} onChoose={setKind} />
        </FormRow>
        <FormRow
          label={t('详细地址')}
          below={
            <Field
              kind="text"
              value="古荡街道"
              placeholder={t('请输入详细地址')}
              lines={3}
              onInput={nothing}
            />
          }
          help={t('1. 请详细到门牌号，不用再带入省、市、区县。\n2. 格式如：xxx镇,xxx路,xxx号')}
        />
      </Card>
      <Card>
        <FormRow
          label={t('联系电话')}
          below={
            <Field
              value="13800000000"
              placeholder={t('请输入电话')}
              kind="phone"
              onInput={nothing}
              before="+86"
            />
          }
          error={t('区号不能为空！')}
        />
      </Card>
    </FormPage>
  );
}

export const InTab = () => (
  <Page title={t('域名经纪')}>
    <TabBar titles={[t('委托购买'), t('委托出售')]} chosen={0} onChoose={nothing} />
    <FormTab submit={{ text: t('确认'), onTap: nothing }} consent={<ConsentCheckbox of={terms} />}>
      <Card>
        <FormRow label={t('域名')}>
          <DomainName name="lanhai.example" />
        </FormRow>
      </Card>
    </FormTab>
  </Page>
);

export const Detail = () => (
  <Page title={t('域名详情')} action={{ text: t('日志'), onTap: nothing }}>
    <Tip>
      {t(
        '域名到期当天，您即不再是该域名的所有者， 所以请务必在到期前续费域名，由于域名到期无法续费导致的问题本站一概不负责！',
      )}
    </Tip>
    <Card title={t('域名注册信息')}>
      <FormRow label={t('域名')}>
        <DomainName name="lanhai.example" size={20} />
        <Button variant="link">{t('Whois查询')}</Button>
      </FormRow>
      <FormRow label={t('状态')}>
        <Tag tone="success">{t('正常')}</Tag>
        <Tag tone="link">{t('续')}</Tag>
        <Tag tone="link">{t('售')}</Tag>
        <Button variant="link">{t('关闭保护')}</Button>
      </FormRow>
      <FormRow label={t('注册时间')}>
        <Text font="figures">2016-03-18 09:42:15</Text>
      </FormRow>
    </Card>
    <Card title={t('域名功能')}>
      <FormRow label={t('域名模板')} onTap={nothing}>
        <Text ellipsis>{t('杭州蓝海数字科技有限公司')}</Text>
        <Text tone="success">{t('已实名')}</Text>
      </FormRow>
      <FormRow label={t('域名DNS')} onTap={nothing}>
        <Text font="names" ellipsis>
          ns1.dns.example,ns2.dns.example
        </Text>
      </FormRow>
      <FormRow label={t('注册商')}>{t('澜川网络')}</FormRow>
      <FormRow label={t('管理面板')} onTap={nothing}>
        <Switch checked size={[29, 16]} label={t('管理面板')} onTap={nothing} />
      </FormRow>
    </Card>
  </Page>
);

const chipOf = (name: string) => (
  <Chip key={name} selected={name === '.com'} onTap={nothing}>
    {name}
  </Chip>
);

export function Segments() {
  const [chosen, setChosen] = useState(0);
  const views = ['全部', '领先', '落后'].map((text, value) => ({ value, label: t(text) }));
  return (
    <Page title={t('选择')}>
      <Row padding={[10, 16]}>
        <RadioGroup variant="segments" choices={views} value={chosen} onChoose={setChosen} />
      </Row>
      <Card>
        <FormRow label={t('联系人')}>
          <RadioGroup
            variant="segments"
            width={100}
            choices={{ 男: 0, 女: 1 }}
            value={chosen}
            onChoose={setChosen}
          />
        </FormRow>
        <FormRow
          label={t('提醒')}
          below={<RadioGroup variant="lines" choices={views} value={chosen} onChoose={setChosen} />}
        />
      </Card>
      <Card>
        <PinnedChips sets={{ 0: ['.com', '.cn'] }} value={String(chosen)} chip={chipOf}>
          <RadioGroup variant="rows" choices={views} value={chosen} onChoose={setChosen} />
        </PinnedChips>
      </Card>
    </Page>
  );
}

export function FilterForm() {
  const [part, setPart] = useState(0);
  const [chosen, setChosen] = useState('.com');
  return (
    <Page title={t('高级筛选')} white>
      <SideMenu
        of={[{ name: t('域名属性'), marked: true }, { name: t('时间相关') }]}
        chosen={part}
        onChoose={setPart}
      >
        <Column gap={12} padding={12}>
          <Chips gap={9}>
            {['不限', '.com', '.cn', '.com.cn'].map((name) => (
              <Chip key={name} selected={name === chosen} onTap={() => setChosen(name)}>
                {name}
              </Chip>
            ))}
          </Chips>
          <Row gap={6}>
            <PickerField value="2027-03-18" placeholder={t('开始日期')} onTap={nothing} />
            <PickerField value="" placeholder={t('不限')} onTap={nothing} arrow />
          </Row>
          <Chips>
            <ActiveFilter text="域名后缀：.com" onRemove={nothing} />
          </Chips>
        </Column>
      </SideMenu>
    </Page>
  );
}

export function Inputs() {
  const [phone, setPhone] = useState({ area: ownPhoneArea(), number: '13800000000' });
  const [amount, setAmount] = useState('9860');
  const [password, setPassword] = useState('secret');
  const step = (more: boolean) => setAmount(nextAmount(amount, more, { step: 100, least: 0 }));
  return (
    <Page title={t('输入')}>
      <Column gap={10} padding={[10, 16]}>
        <PhoneField
          {...phone}
          placeholder={t('请输入手机号码')}
          onChange={(area, number) => setPhone({ area, number })}
        />
        <PasswordField value={password} onInput={setPassword} placeholder={t('请输入密码')} tall />
        <Field value="" placeholder={t('短信验证码')} kind="digits" maxLength={6} onInput={nothing} />
        <Row gap={10}>
          <AmountInput value={amount} onInput={setAmount} onStep={step} maxLength={8} />
          <AmountInput value={amount} onInput={setAmount} onStep={step} maxLength={8} size={44} />
        </Row>
      </Column>
    </Page>
  );
}

const lines = new DomainLines({ clearOn: 'nothing', domains: ['lanhai.example', 'yunqi.example'], max: 300 });
const loadGroup = async () => ['好茶.example', '8848.example'];

export const Lines = () => (
  <Page title={t('批量设置分组')}>
    <DomainLinesInput
      of={lines}
      placeholder={t('请输入域名，每行一个，最多300个')}
      onImport={() => lines.importGroup({ id: '7', name: '自用品牌' }, loadGroup)}
    >
      <LineCount of={lines.text} />
    </DomainLinesInput>
    <DomainLinesInput
      of={new DomainLines({ clearOn: 'nothing' })}
      placeholder={t('请输入域名，每行一个，最多300个')}
    />
  </Page>
);

const CAPTCHA_PAGE = `<!doctype html><style>body { margin: 0; background: #e4e9f2; font: 14px/50px sans-serif; text-align: center }</style>
<script>function reset() {} function initConfig({ width }) { document.body.append(width + ' × 50') }</script>`;

export function Captchas() {
  const [ready, setReady] = useState(false);
  const captcha = useMemo(() => new ImgCaptchaLogic(getCharacterPicture), []);
  useEffect(() => {
    const serve = async () => {
      answerWith({ 'captcha.html': new TextEncoder().encode(CAPTCHA_PAGE), xcode: await drawn('a7Kp') });
      setReady(true);
    };
    void serve();
  }, []);
  return (
    <Page title={t('安全验证')}>
      {ready && (
        <Column gap={10} padding={[10, 16]}>
          <SlideCaptcha onSolved={nothing} />
          <Row gap={10}>
            <Field kind="code" value="" onInput={nothing} placeholder={t('请输入图片验证码')} maxLength={6} />
            <ImgCaptcha of={captcha} />
          </Row>
        </Column>
      )}
    </Page>
  );
}
