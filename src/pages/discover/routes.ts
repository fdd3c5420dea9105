import { link, nothing } from '#/navigation';
import { soon } from '../unknown/routes';

export const discover = link('/app/discover', soon, nothing);
