import { t } from '#/base/i18n';
import { askText } from '#/ui';

type Options = Partial<Pick<Parameters<typeof askText>[0], 'value' | 'placeholder' | 'maxLength'>>;

/** Lets the user type a remark on a domain or a seller. Resolves to undefined if the user closes the sheet. */
export const askRemark = (name: string, options: Options): Promise<string | undefined> =>
  askText({
    kind: 'text',
    title: t('设置"{name}"备注', { name }),
    placeholder: t('请输入域名备注'),
    ...options,
  });
