/*
 * Lists the permissions that the app uses, shows which are granted and leads to the system's
 * settings. The rows come from `PERMISSIONS`, and `states` holds the answers of their `status`
 * functions in the same order, so a row finds its own answer by its index. The answers are read
 * again when the page becomes visible.
 */
import { shopSign } from '#/base/brand_texts';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { isPermissionGranted, openSettings } from '#/services/permissions';
import { Resource } from '#/state';
import { Card, FormRow, Page, showConfirm, Text, useAutoLoad } from '#/ui';

interface SysPermission {
  readonly text: string;
  readonly description: string;
  /** An explanation that the user must confirm before the system's settings open. By default they open at once. */
  readonly message?: () => string;
  /**
   * Tells whether the permission is granted now. It asks anew at each call, so the page can
   * refresh.
   */
  readonly status: () => Promise<boolean>;
}

const PERMISSIONS: readonly SysPermission[] = [
  {
    text: '相册/存储权限',
    description:
      '帮助您选择指定图片进行聊天或上传资料，或者保存图片到本地，关闭后，图片上传下载功能将无法使用',
    // A function, so that the translation and the shop's name are looked up when the row is tapped
    // and not when the module loads.
    message: () =>
      t(
        '允许App读取存储中的图片、文件内容，主要用于帮助您发送消息，实名认证-身份证图片、工单提交-图片上传、{shop}设置-logo上传;保存/缓存/修改/删除图片、崩溃日志信息，一口价详情-保存海报、MFA验证-保存二维码、微信绑定-保存二维码、消息-保存/缓存图片',
        { shop: shopSign() },
      ),
    status: () => isPermissionGranted('photos'),
  },
  {
    text: '相机权限',
    description: '帮助您通过拍摄的方式发布聊天图片或上传验证图片信息，关闭后，将无法采集拍摄的图片',
    message: () =>
      t(
        '应用需获取照相机权限以便用户拍照上传身份证、上传{shop}LOGO、工单照片上传、扫一扫、支付宝签约/域名解析修改添加-实人认证',
        { shop: shopSign() },
      ),
    status: () => isPermissionGranted('camera'),
  },
  {
    text: '麦克风权限',
    description: '帮助您在与客服反馈的时候，能够发送语音消息',
    status: () => isPermissionGranted('microphone'),
  },
  { text: '其他权限', description: '其他特殊权限', status: async () => false },
];

class DevicePermissionsLogic extends PageLogic {
  /**
   * `Promise.all` keeps the order of `PERMISSIONS`, whichever check ends first. If one check
   * rejects, the whole load fails.
   */
  readonly states = new Resource({ load: () => Promise.all(PERMISSIONS.map(({ status }) => status())) });

  override onOpen(): void {
    this.onVisible(() => void this.states.refreshIfIdle()); // the system's settings may have changed
  }

  async change({ message }: SysPermission): Promise<void> {
    // Without a message the confirmation is skipped. With one, the settings open only if the user
    // agrees.
    if (!message || (await this.whileOpen(showConfirm)(message(), { ok: t('去设置') })))
      await this.whileOpen(openSettings)();
  }
}

export default page(DevicePermissionsLogic, function DevicePermissionsPage({ logic }) {
  useAutoLoad(logic.states);
  return (
    <Page title={t('系统权限')}>
      <Card>
        {PERMISSIONS.map((permission, at) => (
          <FormRow
            key={permission.text}
            label={t(permission.text)}
            below={t(permission.description)}
            onTap={() => logic.change(permission)}
          >
            <Text tone="subtitle">{logic.states.value?.[at] ? t('已开启') : t('去设置')}</Text>
          </FormRow>
        ))}
      </Card>
    </Page>
  );
});
