import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Loaded } from '#/state';
import {
  Artwork,
  Button,
  Column,
  Field,
  FieldChoices,
  LoadedView,
  Logo,
  MainTabs,
  LoadFailed,
  Offline,
  Page,
  PasswordField,
  PasswordOrCodeInput,
  Scanner,
  Separated,
  Steps,
  TabBar,
  Text,
  WebArea,
  WebTitle,
} from '#/ui';
import {
  signIconEmailFill,
  signIconLockFill,
  tabHome,
  tabHomeSel,
  tabMessage,
  tabMessageSel,
  tabMine,
  tabMineSel,
} from '#/ui/pictures';
import { nothing } from './nothing';

export function Tabs() {
  const [chosen, setChosen] = useState(0);
  const tabs = [
    {
      title: t('首页'),
      picture: tabHome,
      chosenPicture: tabHomeSel,
      view: () => <LoadFailed onRetry={nothing} />,
    },
    {
      title: t('消息'),
      picture: tabMessage,
      chosenPicture: tabMessageSel,
      view: () => <Offline />,
      count: 120,
    },
    { title: t('我的'), picture: tabMine, chosenPicture: tabMineSel, view: () => null, gold: true },
  ].map(({ view, ...tab }) => ({
    ...tab,
    place: { closed: new AbortController().signal, hidden: false, first: true, view },
  }));
  return <MainTabs of={tabs} chosen={chosen} onChoose={setChosen} />;
}

const detail = new Loaded({ load: () => new Promise<string>(nothing) });

export const Waiting = () => (
  <Page title={t('域名详情')}>
    <LoadedView of={detail}>
      {(text) => (
        <Column>
          <Text>{text}</Text>
          <Button>{t('确定')}</Button>
        </Column>
      )}
    </LoadedView>
  </Page>
);

export function Greeting() {
  const [account, setAccount] = useState('');
  const [password, setPassword] = useState('');
  const [isMfa, setIsMfa] = useState(false);
  return (
    <Page title="" start={<Logo />} behind={<Artwork look="paper" dot={[154, 148]} />}>
      <Column gap={10} pad={[30, 20]}>
        <Text size={30} bold>
          {t('您好\n欢迎登录')}
        </Text>
        <TabBar large packed titles={[t('密码登录'), t('短信登录')]} chosen={0} onChoose={nothing} />
        <FieldChoices of={['8806217', '8806218']} row={(id) => <Text>{id}</Text>} onChoose={setAccount}>
          <Field value={account} hint={t('请输入账号')} tall onInput={setAccount} />
        </FieldChoices>
        <PasswordOrCodeInput
          value={password}
          onInput={setPassword}
          remembered={false}
          isMfa={isMfa}
          onSwitch={setIsMfa}
        />
        <Button size="tall">{t('登录')}</Button>
        <Separated>{t('第三方登录')}</Separated>
      </Column>
    </Page>
  );
}

export const White = () => (
  <Page title={t('忘记密码')} white>
    <Column gap={10} pad={[20, 24]}>
      <Steps
        of={[
          { text: t('邮箱验证'), picture: signIconEmailFill },
          { text: t('修改密码'), picture: signIconLockFill },
        ]}
        at={0}
      />
      <PasswordField tall value="" onInput={nothing} hint={t('请输入密码')} />
    </Column>
  </Page>
);

export const Head = () => (
  <Page title={t('我的')} behind={<Artwork look="art" height={266} dot={[231, 28]} />} />
);

export const Scan = () => <Scanner mayUseCamera={async () => true} onCode={nothing} />;

export const Web = () => (
  <Page title={<WebTitle title={t('域名注册信息查询与综合信息说明')} onClose={nothing} />}>
    <WebArea progress={0.6} onPlace={nothing} />
  </Page>
);
