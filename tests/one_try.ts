import { insistence } from '#/base/insist';

insistence.tries = 1;
