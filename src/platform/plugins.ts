import { type Host, HostError } from './host';

/** By channel and method. */
export type Plugins = Readonly<Record<string, Readonly<Record<string, (args: unknown) => unknown>>>>;

/** Answers the calls of the plugins that are there; the others are not installed. */
export const pluginCaller =
  (plugins: Plugins): Host['plugin'] =>
  async ({ channel, method, args }) => {
    const run = plugins[channel]?.[method];
    if (!run) throw new HostError('refused', `not installed: ${channel}, ${method}`);
    return run(args);
  };
