/*
 * Builds whole-page samples from the shared UI parts: a tabbed main view, a page waiting for data,
 * a sign-in form, a password reset step, a scanner and a web view. State is held only where a
 * sample has to react, as with the chosen tab or the typed account. Other inputs are constants,
 * and most handlers are `nothing`. The samples do not depend on each other, so each can be
 * rendered alone.
 */
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Resource } from '#/state';
import {
  Artwork,
  Autocomplete,
  Button,
  Column,
  Field,
  LabeledDivider,
  LoadFailed,
  Logo,
  MainTabs,
  Offline,
  Page,
  PasswordField,
  PasswordOrCodeInput,
  ResourceView,
  Scanner,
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

/**
 * The final `map` moves `view` out of each tab and into its `place`, next to the signal and flags.
 * No one keeps the AbortController, so the signal can never abort. The array is rebuilt on each
 * render, which gives each place a new signal after a tab change.
 */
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
    place: { closeSignal: new AbortController().signal, hidden: false, isRoot: true, view },
  }));
  return <MainTabs of={tabs} chosen={chosen} onChoose={setChosen} />;
}

/**
 * The promise stays pending unless `nothing` calls the resolve or reject it receives. The resource
 * sits at module level, so each mount of Waiting shares it.
 */
const detail = new Resource({ load: () => new Promise<string>(nothing) });

/**
 * The child function needs a loaded string, so the text and button inside it belong to the state
 * after loading.
 */
export const Waiting = () => (
  <Page title={t('域名详情')}>
    <ResourceView of={detail}>
      {(text) => (
        <Column>
          <Text>{text}</Text>
          <Button>{t('确定')}</Button>
        </Column>
      )}
    </ResourceView>
  </Page>
);

/**
 * Choosing a suggestion and typing both go through `setAccount`, so the field shows whichever came
 * last. The tab bar is held at 0 because its `onChoose` does not change any state.
 */
export function Greeting() {
  const [account, setAccount] = useState('');
  const [password, setPassword] = useState('');
  // `setIsMfa` is passed on directly, so the value given to `onSwitch` becomes the new mode.
  const [isMfa, setIsMfa] = useState(false);
  return (
    <Page title="" start={<Logo />} background={<Artwork variant="paper" dot={[154, 148]} />}>
      <Column gap={10} padding={[30, 20]}>
        <Text size={30} bold>
          {t('您好\n欢迎登录')}
        </Text>
        <TabBar large packed titles={[t('密码登录'), t('短信登录')]} chosen={0} onChoose={nothing} />
        <Autocomplete of={['8806217', '8806218']} row={(id) => <Text>{id}</Text>} onChoose={setAccount}>
          <Field kind="email" value={account} placeholder={t('请输入账号')} tall onInput={setAccount} />
        </Autocomplete>
        <PasswordOrCodeInput
          value={password}
          onInput={setPassword}
          remembered={false}
          isMfa={isMfa}
          onSwitch={setIsMfa}
        />
        <Button size="tall">{t('登录')}</Button>
        <LabeledDivider>{t('第三方登录')}</LabeledDivider>
      </Column>
    </Page>
  );
}

export const White = () => (
  <Page title={t('忘记密码')} white>
    <Column gap={10} padding={[20, 24]}>
      <Steps
        of={[
          { text: t('邮箱验证'), picture: signIconEmailFill },
          { text: t('修改密码'), picture: signIconLockFill },
        ]}
        at={0}
      />
      <PasswordField tall value="" onInput={nothing} placeholder={t('请输入密码')} />
    </Column>
  </Page>
);

/**
 * The camera question is answered with true at once, without asking the platform.
 */
export const Scan = () => <Scanner mayUseCamera={async () => true} onCode={nothing} />;

export const Web = () => (
  <Page title={<WebTitle title={t('域名注册信息查询与综合信息说明')} onClose={nothing} />}>
    <WebArea progress={0.6} onPlace={nothing} />
  </Page>
);
