// What the universe's panel asks Kivo at a click. The first of each list stands in for one that is not
// known.

export interface GraphAction {
  id: string;
  /** Of its text, below `kivo.action`. */
  label: string;
  /** Of a longer text that says it without a note beside it. Defaults to the label. */
  fullLabel?: string;
  instruction: string;
}

export const NODE_ACTIONS: readonly [GraphAction, ...GraphAction[]] = [
  {
    id: 'analyze',
    label: 'analyze',
    fullLabel: 'analyzeNode',
    instruction:
      'Analyze the SELECTED NODE in the context of its graph neighborhood. What is its role in the graph, what does it connect to, and what is it really about?',
  },
  {
    id: 'neighbors',
    label: 'missingLinks',
    fullLabel: 'missingLinksFull',
    instruction:
      'Examine the SELECTED NODE and its neighbors. What links are missing? Which existing nodes (from GRAPH NEIGHBORS or BACKLINKS) should the selected node connect to but does not yet? Focus on **New Links**.',
  },
  {
    id: 'ghosts',
    label: 'suggestNodes',
    instruction:
      'Based on the SELECTED NODE, propose 2-4 new concept nodes that would strengthen this region of the graph. Focus on **New Nodes** with concrete, specific names.',
  },
  {
    id: 'cluster',
    label: 'analyzeCluster',
    instruction:
      'Analyze the CLUSTER this node belongs to. What is the cluster really about, what are the structural gaps, and what concepts (**New Nodes**) would complete it?',
  },
];

export const GLOBAL_ACTIONS: readonly [GraphAction, ...GraphAction[]] = [
  {
    id: 'global-analyze',
    label: 'analyzeVault',
    instruction:
      'Analyze the ENTIRE VAULT based on the available graph. What are the main themes, heavily connected areas, and isolated clusters?',
  },
  {
    id: 'global-orphans',
    label: 'findOrphans',
    instruction:
      'Examine the vault for orphaned or poorly connected concepts. Propose **New Links** to integrate them.',
  },
  {
    id: 'global-trends',
    label: 'discoverTrends',
    instruction:
      'Based on the graph structure, what emerging trends or concepts (**New Nodes**) should be explored next?',
  },
  {
    id: 'global-structure',
    label: 'checkStructure',
    instruction:
      'Analyze the overall structure of the vault. Suggest broad structural improvements or Missing Links to solidify the knowledge base.',
  },
];
