/*
 * Shows a switch for each kind of message and sends the change to the server when one is tapped.
 * The list comes from `kinds`, and the page draws its switches from that list alone, so a tap
 * reaches the screen only after `toggle` has put a changed copy into the resource.
 */
import { getNoticeSettings, type NoticeSetting, setNoticeSetting } from '#/api/messages/account';
import { whenConnected } from '#/api/socket_call';
import { Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { SocketEvent } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, Resource } from '#/state';
import { Card, FormRow, Image, Page, ResourceView, Row, Switch, Text, toast } from '#/ui';

export class MessageSettingLogic extends PageLogic {
  /**
   * A response whose code isn't 1 becomes a `Failure`, so the resource never holds the data of a
   * refused request. The list is loaded again after each connection event.
   */
  readonly kinds = new Resource({
    load: async () => {
      const { code, data } = await whenConnected(getNoticeSettings);
      if (code !== 1) throw new Failure();
      return data;
    },
    reloadOn: [SocketEvent.connected],
  });

  /** The switch changes only when the server has confirmed the new setting. */
  @action async toggle({ id, mc, tzzt }: NoticeSetting): Promise<void> {
    // The new state is the opposite of the row's: a `tzzt` of 1 asks for off, another value asks
    // for on.
    const isOn = tzzt !== 1;
    const { code, data } = await setNoticeSetting(isOn, id);
    if (code !== 1) return toast(t('操作失败'));
    // The server's value wins over the requested one. Without data, the request counts: true gives
    // 1 and false gives 0.
    const now = data ? Number(data.tzzt) : Number(isOn);
    this.kinds.value = this.kinds.value!.map((kind) => (kind.id === id ? { ...kind, tzzt: now } : kind));
    toast(`${tServer(mc)}${now === 1 ? t('已开启') : t('已关闭')}`);
  }
}

export default page(MessageSettingLogic, function MessageSettingPage({ logic }) {
  return (
    <Page title={t('消息设置')}>
      <ResourceView of={logic.kinds} fields={[5]}>
        {(kinds) => (
          <Card>
            {kinds.map((kind) => (
              <FormRow
                key={kind.id}
                label={
                  <Row gap={12}>
                    {kind.icon && <Image src={kind.icon} size={24} />}
                    {tServer(kind.mc)}
                  </Row>
                }
              >
                <Switch checked={kind.tzzt === 1} onTap={() => logic.toggle(kind)} label={tServer(kind.mc)} />
              </FormRow>
            ))}
            <Text size={12} tone="content">
              {t('温馨提示：关闭后，将不会推送对应类型的消息')}
            </Text>
          </Card>
        )}
      </ResourceView>
    </Page>
  );
});
