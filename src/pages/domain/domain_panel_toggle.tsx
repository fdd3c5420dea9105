import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { state } from '#/state';
import { Checkbox, Column, showConfirm, Text } from '#/ui';

class Wish {
  /** Whether the setting also becomes the default for the account's other domains. */
  @state accessor forAll = false;
}

/** Asks whether to turn the management panel of a domain on or off. Resolves to undefined if the user cancels. */
export async function askPanelToggle(domain: string, turnsOn: boolean): Promise<Wish | undefined> {
  const wish = new Wish();
  const title = t('域名：{name} 正在设置域名管理面板', { name: toDisplayDomain(domain) });
  const agrees = await showConfirm(<PanelToggleQuestion wish={wish} turnsOn={turnsOn} />, { title });
  return agrees ? wish : undefined;
}

interface ContentProps {
  readonly wish: Wish;
  readonly turnsOn: boolean;
}

const PanelToggleQuestion = ({ wish, turnsOn }: ContentProps) => (
  <Column gap={10}>
    <Text tone="content" lineHeight={22}>
      {turnsOn
        ? t('开启后将可以使用域名管理面板管理该域名，是否确定开启？')
        : t('关闭后将不可使用域名管理面板管理该域名，是否确定关闭？')}
    </Text>
    <Checkbox checked={wish.forAll} onTap={() => (wish.forAll = !wish.forAll)}>
      {t('同时更新其他域名的默认设置')}
    </Checkbox>
  </Column>
);
