import { NoResponse } from '#/base/failure';

/**
 * For a call that changes something: `await reloadIfUnknown(cancel(id), () => this.invoices.refresh())`. When no answer comes,
 * the page first finds out what is true now, so that nobody does it a second time.
 */
export async function reloadIfUnknown<Answer>(call: Promise<Answer>, reload: () => unknown): Promise<Answer> {
  try {
    return await call;
  } catch (error) {
    if (error instanceof NoResponse) await reload();
    throw error;
  }
}
