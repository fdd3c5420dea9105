import { insistence } from '#/network/ask_again';

insistence.tries = 1;
