/*
 * Shows the safe center page with its type fixed to 'operate'.
 */
import type { Page } from '#/navigation';
import SafeCenterPage from './safe_center_page';

const OperateProtectPage: Page<void, void> = (_, entry) => SafeCenterPage({ type: 'operate' }, entry);
export default OperateProtectPage;
