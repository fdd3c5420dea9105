import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { FormPage } from '#/ui';
import { CertificationUpdateCards } from './certification_update_cards';
import { CertificationUpdateLogic } from './certification_update_logic';

export default page(CertificationUpdateLogic, function CertificationUpdatePage({ logic }) {
  return (
    <FormPage
      title={t('更新认证')}
      action={{ text: t('说明'), onTap: () => logic.showNotice() }}
      submit={{ text: t('提交'), onTap: () => logic.submit(), disabled: !logic.info.value }}
    >
      <CertificationUpdateCards logic={logic} />
    </FormPage>
  );
});
