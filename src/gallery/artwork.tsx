import { t } from '#/base/texts';
import { Artwork, Button, Column, Field, Logo, Page, Text } from '#/ui';

const nothing = () => undefined;

export const Greeting = () => (
  <Page title={<Logo />} behind={<Artwork look="paper" dot={[154, 148]} />}>
    <Column gap={10} pad={[30, 20]}>
      <Text size={30} bold>
        {t('您好\n欢迎登录')}
      </Text>
      <Field value="" hint={t('请输入账号')} tall onInput={nothing} />
      <Button size="tall">{t('登录')}</Button>
    </Column>
  </Page>
);

export const Head = () => (
  <Page title="Korvan" light behind={<Artwork look="art" height={266} dot={[231, 28]} />} />
);
