import type { ComponentChildren } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { host, type PickedFile } from '#/platform/host';
import css from './image.module.css';

/**
 * The source of a picture: a web address, a data URL, the path of a file on the device ("/…"), or a file that the user
 * has picked.
 */
export type ImageSource = string | PickedFile;

interface ImageProps {
  readonly src: ImageSource;
  /** The size in pixels: one number for a square, or width and height. `full` fills the parent element. */
  readonly size: number | readonly [width: number, height: number] | 'full';
  readonly fit?: 'fill' | 'cover' | 'contain';
  readonly radius?: number;
  readonly round?: boolean;
  /** The view while the picture loads, or if `src` is empty. By default a grey area. */
  readonly placeholder?: ComponentChildren;
  /**
   * The view if the picture can't be loaded. By default the area stays empty, and a web picture is loaded again a few
   * times.
   */
  readonly fallback?: ComponentChildren;
  /** For screen readers: what the picture shows, if no text next to it says so. */
  readonly label?: string;
}

/**
 * How many times a web picture without a `fallback` is loaded again after an error. The first retry comes after
 * `RETRY_MS`. Each further delay is twice as long.
 */
const RETRIES = 4;
const RETRY_MS = 2000;

/** A picture that isn't part of the app: it comes from the server or from the user. */
export function Image({
  src,
  size,
  fit = 'fill',
  radius = 0,
  round,
  placeholder,
  fallback,
  label = '',
}: ImageProps) {
  const side = size === 'full' ? '100%' : size;
  const [width, height] = typeof side === 'object' ? side : [side, side];
  const address = useAddress(src);
  const [fate, setFate] = useState<{
    readonly of: string;
    readonly good?: boolean;
    readonly failures: number;
  }>();
  const { good, failures = 0 } = fate?.of === address ? fate : {};
  useEffect(() => {
    if (good !== false || fallback || failures > RETRIES || !/^https?:/.test(address)) return undefined;
    const again = setTimeout(() => setFate({ of: address, failures }), RETRY_MS * 2 ** (failures - 1));
    return () => clearTimeout(again);
  }, [fate, address]);
  return (
    <div class={css.image} style={{ width, height, borderRadius: round ? '50%' : radius }}>
      {good === undefined && (placeholder ?? <i class={css.grey} />)}
      {good === false && fallback}
      {address && good !== false && (
        <img
          src={address}
          alt={label}
          style={{ objectFit: fit }}
          draggable={false}
          onLoad={() => setFate({ of: address, good: true, failures })}
          onError={() => setFate({ of: address, good: false, failures: failures + 1 })}
        />
      )}
    </div>
  );
}

const isFile = (source: ImageSource) => typeof source !== 'string' || /^\/./.test(source);

/** Returns an address that an `<img>` can load. The address of a file is valid until the signal aborts. */
export async function imageUrl(source: ImageSource, signal: AbortSignal): Promise<string> {
  if (typeof source === 'string' && !isFile(source)) return source;
  const bytes =
    typeof source === 'string' ? await host.readFile({ path: source }).catch(() => null) : source.bytes;
  if (signal.aborted) return '';
  // An unreadable file gets the address of an empty file. The `<img>` then reports an error, as for any other broken
  // picture.
  const address = URL.createObjectURL(new Blob(bytes ? [bytes as Uint8Array<ArrayBuffer>] : []));
  signal.addEventListener('abort', () => URL.revokeObjectURL(address));
  return address;
}

function useAddress(src: ImageSource): string {
  const [file, setFile] = useState<{ readonly src: ImageSource; readonly address: string }>({
    src: '',
    address: '',
  });
  useEffect(() => {
    if (!isFile(src)) return undefined;
    const end = new AbortController();
    void imageUrl(src, end.signal).then((address) => {
      if (!end.signal.aborted) setFile({ src, address });
    });
    return () => end.abort();
  }, [src]);
  if (typeof src === 'string' && !isFile(src)) return src;
  return file.src === src ? file.address : '';
}
