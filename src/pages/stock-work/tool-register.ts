import { Injectable, inject } from '@angular/core';
import { BackendClient } from '../../services/organisation/backend-client';
import type { Sorting, ToolCatalogFilter, ToolFilter, VmiTool, VmiToolCatalog } from './tool-records';

/** The part of a list that a request asks for. */
export interface Part {
  pageNumber: number;
  pageSize: number;
}
const MOST_ROWS = 1000;
/** A name or a number that was never entered is an empty one. */
type Unnamed<Named, Name extends keyof Named> = Omit<Named, Name> & Partial<Pick<Named, Name>>;
const unsorted = { sortBy: null, sortDir: null };

/** The tools that an account's crews share. */
@Injectable({ providedIn: 'root' })
export class ToolRegister {
  protected readonly backend = inject(BackendClient);

  async getToolCatalogs(
    accountFilter: string,
    { nameFilter = null, statusFilter = null }: Partial<ToolCatalogFilter>,
    { pageSize, pageNumber, sortDir, sortBy }: Part & NullableSorting,
  ): Promise<VmiToolCatalog[]> {
    const catalogs = await this.list<Unnamed<VmiToolCatalog, 'catalogName'>>('ToolCatalogs', {
      accountFilter,
      minCount: null,
      maxCount: null,
      nameFilter,
      statusFilter,
      pageSize,
      pageNumber,
      sortDir,
      sortBy,
    });
    return catalogs.map((catalog) => ({ ...catalog, catalogName: catalog.catalogName ?? '' }));
  }

  async getTools(
    accountId: string,
    { catalogNumber = null, mfrCode = null, assetNumber = null, status }: Partial<ToolFilter>,
    catalogId: string,
    { pageSize, pageNumber, sortDir, sortBy }: Part & NullableSorting,
  ): Promise<VmiTool[]> {
    const tools = await this.list<Unnamed<VmiTool, 'assetNumber'>>('GetTools', {
      accountId,
      catalogId,
      pageSize,
      pageNumber,
      catalogNumberFilter: catalogNumber,
      mfrCodeFilter: mfrCode,
      assetNumberFilter: assetNumber,
      sortDir,
      sortBy,
      statusFilter: status?.toLowerCase(),
    });
    return tools.map((tool) => ({ ...tool, assetNumber: tool.assetNumber ?? '' }));
  }

  /** Every tool of a catalog. */
  getAllTools(accountId: string, catalogId: string): Promise<VmiTool[]> {
    return everyPage((part) => this.getTools(accountId, {}, catalogId, part));
  }

  /** Every tool of the active catalogs. */
  async getToolsInUse(accountId: string): Promise<VmiTool[]> {
    const catalogs = await everyPage((part) => this.getToolCatalogs(accountId, { statusFilter: 'Active' }, part));
    const filled = catalogs.filter(({ numberOfTools }) => numberOfTools !== 0);
    const tools = await Promise.all(filled.map((catalog) => this.getAllTools(accountId, catalog.toolCatalogId)));
    return tools.flat();
  }

  protected async list<Row>(service: string, body: object): Promise<Row[]> {
    return (await this.post<Row[] | null>(service, body)) ?? [];
  }

  protected post<Reply>(service: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', `/Mobile/${service}`, body);
  }
}

export type NullableSorting = { [Name in keyof Sorting]: Sorting[Name] | null };

/** Reads a list to its end. */
export async function everyPage<Row>(
  ask: (part: Part & NullableSorting) => Promise<Row[]>,
  pageSize = MOST_ROWS,
): Promise<Row[]> {
  const all: Row[] = [];
  for (let pageNumber = 1; ; pageNumber++) {
    const rows = await ask({ pageNumber, pageSize, ...unsorted });
    all.push(...rows);
    if (rows.length < pageSize) return all;
  }
}
