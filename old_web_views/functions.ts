// The functions of the browser that the app needs, and that old web views lack. The numbers are the versions of Chromium
// that have them.

/** Adds the members that `target` lacks. */
function add(target: object, missing: object): void {
  for (const [name, own] of Object.entries(Object.getOwnPropertyDescriptors(missing)))
    if (!(name in target)) Object.defineProperty(target, name, own);
}

// 76
add(Blob.prototype, {
  arrayBuffer(this: Blob) {
    return new Response(this).arrayBuffer();
  },
  text(this: Blob) {
    return new Response(this).text();
  },
});

// 88. `styles.ts` gives the element its height.
add(CSSStyleDeclaration.prototype, {
  set aspectRatio(shape: string) {
    (this as unknown as CSSStyleDeclaration).setProperty('--shape', shape);
  },
});

// 88: the option `signal` removes the listener.
type Listen = EventTarget['addEventListener'];
const listen = Reflect.get(EventTarget.prototype, 'addEventListener') as Listen;
EventTarget.prototype.addEventListener = function (...args: Parameters<Listen>) {
  const [type, listener, options] = args;
  Reflect.apply(listen, this, args);
  const signal = typeof options === 'object' ? options.signal : undefined;
  signal?.addEventListener('abort', () =>
    Reflect.apply(removeEventListener, this, [type, listener, options]),
  );
};

// 92
add(crypto, {
  randomUUID() {
    const address = URL.createObjectURL(new Blob()); // ends with a random UUID
    URL.revokeObjectURL(address);
    return address.slice(-36);
  },
});

// 100 and 103
add(AbortSignal.prototype, {
  throwIfAborted(this: AbortSignal) {
    if (this.aborted) throw new DOMException('Aborted', 'AbortError');
  },
});
add(AbortSignal, {
  timeout(ms: number) {
    const controller = new AbortController();
    setTimeout(() => controller.abort(), ms);
    return controller.signal;
  },
});

// 102. `styles.ts` makes elements with this attribute ignore taps.
add(HTMLElement.prototype, {
  get inert() {
    return (this as unknown as HTMLElement).hasAttribute('inert');
  },
  set inert(on: boolean) {
    const own = this as unknown as HTMLElement;
    own.toggleAttribute('inert', on);
    if (on && own.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
  },
});

// 102. The address bar needs only these members. Each entry of its history stores a position, which begins with -1.
let lost = 0; // how many entries the browser has discarded: it keeps only the last 50
function index(): number {
  const { below } = (history.state as { readonly below: number } | null) ?? { below: -1 };
  lost = Math.max(lost, below + 2 - history.length);
  return below + 1 - lost;
}
// Chromium 103 has its own `navigation`, but waits forever if the app goes back to a discarded entry.
Reflect.deleteProperty(window, 'navigation');
add(window, {
  navigation: {
    get currentEntry() {
      return { index: index() };
    },
    entries: () => Array.from({ length: index() + 1 }, (_, key) => ({ key })),
    traverseTo(key: number) {
      history.go(key - index());
      return { committed: Promise.resolve() };
    },
  },
});
