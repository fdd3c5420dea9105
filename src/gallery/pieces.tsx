import { useEffect, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import {
  ActionBar,
  AmountInput,
  Card,
  Column,
  CopyBox,
  Counters,
  Explanation,
  Field,
  Fold,
  Formatted,
  Image,
  Marked,
  MarketButtons,
  NearQueries,
  Notices,
  ownPhoneArea,
  Page,
  PasswordField,
  PhoneField,
  Picture,
  PictureMenu,
  Row,
  saveNearQueryHistory,
  SideTab,
  Timeline,
  toast,
} from '#/ui';
import {
  icDefaultShopLogo,
  icDomainAnalysis,
  icDomainMore,
  icDomainPush,
  icDomainSold,
  icEmptyDp,
  mineIconDomainBid,
  mineIconDomainRenew,
} from '#/ui/pictures';
import { nothing } from './nothing';

export function Inputs() {
  const [phone, setPhone] = useState({ area: ownPhoneArea(), number: '13800000000' });
  const [amount, setAmount] = useState('9860');
  const [password, setPassword] = useState('secret');
  const step = (more: boolean) => setAmount(String(Math.max(0, Number(amount) + (more ? 100 : -100))));
  return (
    <Page title={t('输入')}>
      <Column gap={10} pad={[10, 16]}>
        <PhoneField
          {...phone}
          hint={t('请输入手机号码')}
          onChange={(area, number) => setPhone({ area, number })}
        />
        <PasswordField value={password} onInput={setPassword} hint={t('请输入密码')} tall />
        <Field value="" hint={t('短信验证码')} kind="digits" max={6} onInput={nothing} />
        <Row gap={10}>
          <AmountInput value={amount} onInput={setAmount} onStep={step} />
          <AmountInput value={amount} onInput={setAmount} onStep={step} size={44} />
        </Row>
      </Column>
    </Page>
  );
}

export function Folds() {
  const [open, setOpen] = useState(true);
  return (
    <Page title={t('高级设置')}>
      <Fold title={t('更多条件')} hint={t('已选2项')}>
        {t('没有找到您想要的内容')}
      </Fold>
      <Fold title={t('出售设置')} open>
        {t('没有找到您想要的内容')}
      </Fold>
      <Explanation
        titled
        of={{
          bt: t('温馨提示'),
          sm: '<p>1、转移<b>不收费</b>。</p><p>2、<a href="more">了解更多</a></p>',
        }}
        onLink={toast}
      />
      <Timeline
        of={[
          {
            title: t('修改价格为8600元'),
            lines: [`${t('操作时间')}：2026-12-31 10:26:15`, `${t('操作IP')}：203.0.113.7`],
          },
          {
            title: t('修改简介'),
            lines: [`${t('操作时间')}：2026-12-30 10:26:15`, `${t('操作IP')}：203.0.113.7`],
          },
          {
            title: t('发布出售'),
            lines: [`${t('操作时间')}：2026-12-29 10:26:15`, `${t('操作IP')}：203.0.113.7`],
          },
        ]}
      />
      <SideTab open={open} onTap={() => setOpen(!open)} />
    </Page>
  );
}

const ITEMS = [
  { text: '解析域名', picture: icDomainAnalysis },
  { text: '出售域名', picture: icDomainSold },
  { text: 'PUSH域名', picture: icDomainPush },
  { text: '更多', picture: icDomainMore },
];
const items = () => ITEMS.map((item) => ({ ...item, text: t(item.text), onTap: nothing }));

export const Menus = () => (
  <>
    <Page title={t('竞价')}>
      <Counters
        of={[
          { text: t('竞价中'), count: 12, onTap: nothing },
          { text: t('已结束'), count: 3, onTap: nothing },
        ]}
      />
      <Card pad={[8, 0]}>
        <PictureMenu
          of={[
            ...items(),
            { text: t('竞价'), picture: mineIconDomainBid, onTap: nothing, count: 3 },
            { text: t('续费'), picture: mineIconDomainRenew, onTap: nothing, count: 120 },
          ]}
        />
      </Card>
      <Card>
        <Notices
          of={[t('域名到期后将无法解析，请尽快续费。'), t('域名备注自动同步到预订域名，竞价域名。')]}
        />
      </Card>
      <Card>
        <Row gap={10}>
          <Image src={`data:image/svg+xml;base64,${btoa(icDefaultShopLogo)}`} size={40} round />
          <Image src="" size={40} radius={8} />
          <Image src="data:," size={40} failed={<Picture of={icEmptyDp} size={40} />} />
        </Row>
      </Card>
    </Page>
    <MarketButtons onAll={nothing} onFilter={nothing} />
    <ActionBar of={items()} />
  </>
);

export const Texts = () => (
  <Page title={t('文字')}>
    <Card>
      <Marked
        text={t('您已报价8600元，提交即表示同意《域名在线交易服务协议》')}
        marks={[
          { text: t('8600元'), tone: 'amount', bold: true },
          { text: t('《域名在线交易服务协议》'), onTap: nothing },
        ]}
      />
    </Card>
    <Card>
      <Formatted
        text={HOSTILE}
        onLink={(address, attributes) => toast(`${address} ${attributes.type ?? ''}`)}
      />
    </Card>
    <Card>
      <Formatted text={'a < b\nno tags here'} />
    </Card>
  </Page>
);

export const Export = () => (
  <Page title={t('批量导出结果')}>
    <CopyBox text={'yunqi.example\n8848.example'} onLongPress={() => toast(t('复制成功'))} />
  </Page>
);

const HOSTILE = `<p>转入成功，<font color="red">请续费</font>，<span style="color:#18b45b;position:fixed;inset:0">绿色</span></p>
<ul><li>第一</li><li>第二</li></ul>
<script>document.title = 'broken'</script><style>* { display: none }</style>
<img src="x" onerror="document.title = 'broken'"><svg onload="document.title = 'broken'"></svg>
<iframe src="javascript:parent.document.title = 'broken'"></iframe>
<b onclick="document.title = 'broken'">粗体</b>
<a href="javascript:document.title = 'broken'" type="sm" onclick="document.title = 'broken'">认证</a>`;

export function Searches() {
  useEffect(() => {
    for (const query of ['a.example', 'lanhai.example\nb.example', '1688', 'logistics', '三声母', '双拼'])
      saveNearQueryHistory('bidding', query);
  }, []);
  return (
    <Page title={t('搜索')}>
      <NearQueries of="bidding" onTap={toast} />
    </Page>
  );
}
