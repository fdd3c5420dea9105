import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { CertificationUpdateAbroadLogic } from './certification_update_abroad_logic';
import { CertificationUpdateView } from './certification_update_view';

export default page(CertificationUpdateAbroadLogic, function CertificationUpdateAbroadPage({ logic }) {
  return <CertificationUpdateView logic={logic} title={t('更新认证信息')} />;
});
