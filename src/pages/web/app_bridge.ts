/** Lets the registrar's web pages call functions of the app: `AppBridge.call('download', { url })`. */
interface Bridge {
  call?: (method: unknown, data: unknown) => Promise<unknown>;
}
declare global {
  interface Window {
    AppBridge?: Bridge;
    /** Provided by the host. Sends a text from the web page to the app. */
    appPort?: { postMessage(text: string): void };
  }
}

/** Runs inside the web page, so it can't use anything that is defined outside this function. */
function install(): void {
  if (typeof window.AppBridge?.call === 'function') {
    console.log('[AppBridge] 已存在 AppBridge.call 方法，跳过注入');
    return;
  }
  console.log('[AppBridge] 🚀 开始注入');
  try {
    window.AppBridge = {
      call: async (method, data) => {
        if (!method || typeof method !== 'string')
          throw new TypeError('[AppBridge] 参数错误：method 必须为字符串');
        if (!window.appPort) {
          console.warn('[AppBridge] ⚠️ 无可用桥接，直接返回');
          return { status: 'no_bridge', data };
        }
        try {
          console.log('[AppBridge] 调用 appPort ->', method);
          window.appPort.postMessage(JSON.stringify({ method, data }));
          return null;
        } catch (error) {
          console.error('[AppBridge] 调用异常:', error);
          throw error;
        }
      },
    };
    console.log('[AppBridge] ✅ 注入完成，可通过 AppBridge.call(method, data) 调用原生');
  } catch (error) {
    console.error('[AppBridge] 🧨 注入失败:', error);
  }
}

export const APP_BRIDGE = `(${install.toString()})()`;
