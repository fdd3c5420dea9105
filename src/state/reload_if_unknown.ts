import { NoResponse } from '#/base/failure';

/**
 * For calls that change something: `await reloadIfUnknown(cancel(id), () => this.invoices.refresh())`.
 *
 * If no reply comes, this reloads the page's data first. The user then sees whether the change was made, and doesn't
 * repeat it by mistake.
 */
export async function reloadIfUnknown<Answer>(call: Promise<Answer>, reload: () => unknown): Promise<Answer> {
  try {
    return await call;
  } catch (error) {
    if (error instanceof NoResponse) await reload();
    throw error;
  }
}
