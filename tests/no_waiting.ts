import { retryPolicy } from '#/network/retry';
import { reading } from '#/storage/order_journal';

retryPolicy.attempts = 1;
reading.wait = (task) => task();
