import { beginFaceCheck, endFaceCheck } from '#/api/security/verification';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { stack, whileOpen } from '#/navigation';
import * as sdk from '#/platform/aliyun_face_plugin';
import { HostError } from '#/platform/host';
import { showAnswer, toast } from '#/ui';

/** Messages for the result codes of a check that ended before the faces were compared. */
const FAULTS: Readonly<Record<string, string>> = {
  1001: '系统错误',
  1003: '验证中断',
  2002: '网络错误',
  2003: '客户端设备时间错误',
  2006: '刷脸失败',
};

/**
 * Asks the account's owner to prove their identity with their face. `cz` is the server's code for the operation that
 * needs it.
 */
export async function verifyFace(cz: string): Promise<void> {
  const { page } = stack;
  try {
    const metainfo = await sdk.getMetaInfos();
    if (!metainfo) return toast(t('系统错误'));
    const { data } = await whileOpen(page, beginFaceCheck)(cz, metainfo);
    if (!data) return;

    const answer = await sdk.verify({ certifyId: data.certifyid });
    log(`result = ${answer}`);
    if (!answer) return;
    const fault = FAULTS[answer.split(',', 1)[0]!];
    if (fault) return toast(t(fault));
    showAnswer(await endFaceCheck({ cz, time: data.time }), t('恭喜您，验证通过，您可以继续操作了。'));
  } catch (error) {
    if (!(error instanceof HostError)) throw error;
    log(error, 'error');
    toast(t('系统错误'));
  }
}
