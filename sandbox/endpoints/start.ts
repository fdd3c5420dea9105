import { done } from '../reply';
import type { OpenEndpoint } from './index';

/** The requests that the app sends when it starts. */
export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  /** A summary of the agreements, with the newest version that the user has to accept. */
  'app/get_xieyi': () => ({
    ...done,
    data: {
      title: '服务协议更新',
      btn_text: '同意并继续',
      content: '为了更好地为您服务，我们更新了<a href="wap/yhfw.html">《用户服务协议》</a>，请您阅读。',
      version_ios: '1',
      version_android: '1',
      is_gx_page: '0',
    },
  }),

  /** Receives where the user found the app, such as in an advertisement. Sent after a new installation. */
  'app/asa_guiyin': () => done,
  /** The newest version of the app. The sandbox returns the first version, so the app never offers an update. */
  'app/get_version': () => ({
    ...done,
    data: { ver: '100', ver_name: '1.0.0', ver_info: '', up_type: '1', down_url: '' },
  }),
};
