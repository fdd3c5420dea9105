import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { CertificationUpdateLogic } from './certification_update_logic';
import { CertificationUpdateView } from './certification_update_view';

export default page(CertificationUpdateLogic, function CertificationUpdatePage({ logic }) {
  return <CertificationUpdateView logic={logic} title={t('更新认证')} />;
});
