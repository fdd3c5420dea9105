import { type Host, HostError } from './host';

/** The functions of all plugins, by channel and method name. */
export type Plugins = Readonly<Record<string, Readonly<Record<string, (args: unknown) => unknown>>>>;

/** Creates the `plugin` call of a host. Calls of missing plugins fail with `refused`. */
export const pluginCaller =
  (plugins: Plugins): Host['plugin'] =>
  async ({ channel, method, args }) => {
    const run = plugins[channel]?.[method];
    if (!run) throw new HostError('refused', `not installed: ${channel}, ${method}`);
    return run(args);
  };
