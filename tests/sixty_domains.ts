import { inDays, type World } from '../sandbox/world';

/** Replaces all domains by sixty known ones: 45 have a remark, and every fifth is unpaid. */
export function sixtyDomains(world: World): void {
  const words = ['alpha', 'beta', 'gamma', 'delta', 'xn--fiq228c'];
  world.domains.clear();
  for (let i = 0; i < 60; i++) {
    world.add({
      name: `${words[i % words.length]}${i < 5 ? '' : i}.example`,
      remark: i < 45 ? `备注 ${i + 1}` : '',
      expires: inDays(((i * 37) % 400) + 1),
      state: i % 5 > 0 ? 0 : 100,
      received: inDays(-i),
    });
  }
}
