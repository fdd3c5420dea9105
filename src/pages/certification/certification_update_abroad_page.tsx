import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { FormPage } from '#/ui';
import { CertificationUpdateAbroadLogic } from './certification_update_abroad_logic';
import { CertificationUpdateCards } from './certification_update_cards';

export default page(CertificationUpdateAbroadLogic, function CertificationUpdateAbroadPage({ logic }) {
  return (
    <FormPage
      title={t('更新认证信息')}
      action={{ text: t('说明'), onTap: () => logic.showNotice() }}
      submit={{ text: t('提交'), onTap: () => logic.submit(), disabled: !logic.info.value }}
    >
      <CertificationUpdateCards logic={logic} />
    </FormPage>
  );
});
