import { retryPolicy } from '#/network/retry';

retryPolicy.attempts = 1;
