import { link, nothing } from '#/navigation';
import { soon } from '../unknown/routes';

export const splash = link('/app/splash', soon, nothing);
