/**
 * What one area keeps of each account, or of the whole world, from the first time it is asked for: the world doesn't know
 * the areas. What two accounts share, such as a push between them, is kept of the world.
 *
 *     const renewalsOf = lazyState((account: Account): Renewal[] => []);
 */
export function lazyState<Owner extends object, Own>(make: (owner: Owner) => Own): (owner: Owner) => Own {
  const all = new WeakMap<Owner, Own>();
  return (owner) => {
    const own = all.get(owner) ?? make(owner);
    all.set(owner, own);
    return own;
  };
}
