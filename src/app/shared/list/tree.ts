import { ListReply } from '../../services/resource';

/** A node of a tree that is read level by level and held as one list, children right after their parent. */
export interface TreeNode {
  id: number | string;
  level: number;
  /** Everything below a node lies between these two. */
  lft: number;
  rgt: number;
  has_children: number;
  open?: boolean;
  loaded?: boolean;
  loading?: boolean;
  shown?: boolean;
}

/** The first reading brings the upper two levels. */
export function withOpenTop<Node extends TreeNode>({ data }: ListReply<Node>): ListReply<Node> {
  return { data: { ...data, items: data.items.map((node) => (node.level === 1 ? { ...node, open: true, loaded: true } : node)) } };
}

/** Opens a node that was read before, with everything below it, or closes it. */
export function toggleNode(nodes: TreeNode[], node: TreeNode) {
  const open = !node.open;
  node.open = open;
  for (const below of nodes.filter(({ lft, rgt }) => lft > node.lft && rgt < node.rgt)) {
    Object.assign(below, { shown: open, open: open && below.loaded });
  }
}

/** Puts a node's children in their place, unless a search has listed them. A node without any can't be opened again. */
export async function loadChildren<Node extends TreeNode>(
  list: { items: Node[] },
  node: Node,
  read: () => Promise<ListReply<Node>>,
): Promise<void> {
  node.loading = true;
  try {
    const { data } = await read();
    Object.assign(node, { open: true, loaded: true });
    if (!data.items.length) node.has_children = 0;
    const listed = new Set(list.items.map(({ id }) => String(id))); // the list may have changed while this was read
    const children = data.items.filter(({ id }) => !listed.has(String(id)));
    list.items = list.items.flatMap((other) => (other === node ? [node, ...children] : other));
  } finally {
    node.loading = false;
  }
}

/** The tree read anew, down to where it was open before. */
export async function reopened<Node extends TreeNode>(
  top: ListReply<Node>,
  before: Node[],
  read: (node: Node) => Promise<ListReply<Node>>,
): Promise<ListReply<Node>> {
  const { data } = withOpenTop(top);
  const opened = before.filter(({ level, open, shown }) => level > 1 && open && shown !== false);
  for (const { id } of opened) {
    const node = data.items.find((other) => String(other.id) === String(id));
    if (node) await loadChildren(data, node, () => read(node));
  }
  return { data };
}
