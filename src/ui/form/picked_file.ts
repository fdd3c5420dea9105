import { HostError, type PickedFile } from '#/platform/host';
import { toast } from '../basic/screen';

/** Returns the file that the user picks. If the file can't be read, shows the toast `failure` and returns null. */
export async function pickedFile(
  picking: Promise<PickedFile | null>,
  failure: string,
): Promise<PickedFile | null> {
  try {
    return await picking;
  } catch (error) {
    if (!(error instanceof HostError)) throw error;
    toast(failure);
    return null;
  }
}
