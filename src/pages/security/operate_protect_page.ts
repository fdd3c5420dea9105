import type { Page } from '#/navigation';
import safeCenter from './safe_center_page';

const operateProtectPage: Page<void, void> = (_, entry) => safeCenter({ type: 'operate' }, entry);
export default operateProtectPage;
